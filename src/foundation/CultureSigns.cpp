/*
 * Translates the locale data of ICU into the plain structures that the number and date writers
 * use. All texts pass through `Utf8`, and date patterns also through `PatternOf`, which rewrites
 * ICU letters into those that `DateText` understands. The two readers treat failure differently:
 * number signs fall back to their defaults, date names throw.
 */
#include "foundation/CultureSigns.h"

#include <unicode/dcfmtsym.h>
#include <unicode/decimfmt.h>
#include <unicode/dtfmtsym.h>
#include <unicode/smpdtfmt.h>

#include "foundation/Errors.h"

namespace corvane {
namespace {

std::string Utf8(icu::UnicodeString text) {
  // Few fonts have the narrow non-breaking space.
  text.findAndReplace(icu::UnicodeString(u'\u202F'), icu::UnicodeString(u'\u00A0'));
  std::string result;
  return text.toUTF8String(result);
}

/// Converts a date pattern of ICU to the letters of the game's texts.
std::string PatternOf(icu::DateFormat* made) {
  // Takes ownership of the format at once, so it is freed on each way out. A null pointer also
  // fails the cast below and gets the fixed pattern.
  const std::unique_ptr<icu::DateFormat> format(made);
  const auto* simple = dynamic_cast<const icu::SimpleDateFormat*>(format.get());
  if (!simple) return "yyyy-MM-dd HH:mm:ss";
  icu::UnicodeString source;
  simple->toPattern(source);
  const std::string letters = Utf8(source);
  std::string pattern;
  bool quoted = false;
  for (std::size_t i = 0; i < letters.size();) {
    const char c = letters[i];
    // Works on runs of the same character, because the length of a run carries meaning. "EEEE,
    // MMMM d, y" becomes "dddd, MMMM d, yyyy".
    const std::size_t length = std::min(letters.find_first_not_of(c, i), letters.size()) - i;
    i += length;
    // An odd number of quotes opens or closes a literal, an even number leaves the state as it
    // was. Letters inside a literal must not be translated.
    if (c == '\'') quoted ^= length % 2 == 1;
    if (quoted || c == '\'')
      pattern.append(length, c);
    else if (c == 'y')
      pattern += "yyyy";
    else if (c == 'E')
      pattern += length > 3 ? "dddd" : "ddd";
    else if (c == 'a')
      pattern += "tt";
    else
      pattern.append(length, c);
  }
  return pattern;
}

}  // namespace

NumberSigns ReadNumberSigns(const icu::Locale& locale) {
  UErrorCode status = U_ZERO_ERROR;
  NumberSigns signs;
  const std::unique_ptr<icu::NumberFormat> plain(icu::NumberFormat::createInstance(locale, status));
  const std::unique_ptr<icu::NumberFormat> percent(icu::NumberFormat::createPercentInstance(locale, status));
  const auto* decimal = dynamic_cast<const icu::DecimalFormat*>(plain.get());
  if (U_FAILURE(status) || !decimal) return signs;
  const icu::DecimalFormatSymbols* symbols = decimal->getDecimalFormatSymbols();
  signs.decimalMark = Utf8(symbols->getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol));
  signs.groupMark = Utf8(symbols->getConstSymbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol));
  // The first size applies to all groups unless the language has a second one, so this order
  // matters. Sizes 3 and 2 give 12,34,567.
  if (decimal->getGroupingSize() > 0) signs.lastGroup = signs.otherGroups = decimal->getGroupingSize();
  if (decimal->getSecondaryGroupingSize() > 0) signs.otherGroups = decimal->getSecondaryGroupingSize();
  // The percent sign and its spacing are taken from a formatted 1: "100%" leaves "%", and a space
  // before the sign is kept. If the text does not start with "100", the default stays.
  icu::UnicodeString one;
  percent->format(static_cast<std::int32_t>(1), one);
  const std::string text = Utf8(one);
  if (text.starts_with("100")) signs.percent = text.substr(3);
  return signs;
}

DateNames ReadDateNames(const icu::Locale& locale) {
  UErrorCode status = U_ZERO_ERROR;
  const icu::DateFormatSymbols symbols(locale, status);
  if (U_FAILURE(status)) throw Error(std::string("Cannot read the names of months and days: ") + u_errorName(status));
  DateNames names;
  // Stops at the end of the source or of the target, whichever comes first. `first` skips leading
  // source entries, so source entry 1 lands in target entry 0.
  const auto copy = [](auto& to, const icu::UnicodeString* from, std::int32_t count, std::int32_t first = 0) {
    for (std::int32_t i = first; i < count && i - first < static_cast<std::int32_t>(to.size()); ++i)
      to[static_cast<std::size_t>(i - first)] = Utf8(from[i]);
  };
  using Symbols = icu::DateFormatSymbols;
  std::int32_t count = 0;
  const auto* text = symbols.getMonths(count, Symbols::FORMAT, Symbols::WIDE);
  copy(names.months, text, count);
  text = symbols.getMonths(count, Symbols::FORMAT, Symbols::ABBREVIATED);
  copy(names.shortMonths, text, count);
  text = symbols.getWeekdays(count, Symbols::FORMAT, Symbols::WIDE);
  copy(names.weekdays, text, count, 1);  // ICU counts weekdays from 1
  text = symbols.getWeekdays(count, Symbols::FORMAT, Symbols::ABBREVIATED);
  copy(names.shortWeekdays, text, count, 1);
  text = symbols.getAmPmStrings(count);
  copy(names.halfDays, text, count);

  using Format = icu::DateFormat;
  names.shortDate = PatternOf(Format::createDateInstance(Format::kShort, locale));
  names.longDate = PatternOf(Format::createDateInstance(Format::kFull, locale));
  names.shortTime = PatternOf(Format::createTimeInstance(Format::kShort, locale));
  names.longTime = PatternOf(Format::createTimeInstance(Format::kMedium, locale));
  return names;
}

}  // namespace corvane
