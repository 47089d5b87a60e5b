/*
 * Implements cultures on top of ICU and hands them out from a cache that lasts as long as the
 * process. `Format` parses the placeholders of a text and passes each value to `Write`, which
 * picks the number or date writer. Number signs are read when a culture is created, while the
 * collator and the date names wait for their first use. The current culture is a shared atomic
 * pointer to one of these objects.
 */
#include "foundation/Culture.h"

#include <unicode/casemap.h>
#include <unicode/coll.h>
#include <unicode/stringoptions.h>

#include <atomic>
#include <mutex>

#include "foundation/CultureSigns.h"
#include "foundation/Errors.h"
#include "foundation/NumberText.h"

namespace corvane {
namespace {

class IcuCulture final : public Culture {
 public:
  IcuCulture(std::string name, const icu::Locale& locale)
      : name_(std::move(name)), locale_(locale), signs_(ReadNumberSigns(locale)) {
    const std::string_view language = locale.getLanguage();
    // These languages have an i with and without a dot, so they change the case of ASCII letters differently.
    asciiIsPlain_ = language != "tr" && language != "az" && language != "lt";
  }

  const std::string& Name() const override { return name_; }
  std::string Format(std::string_view text, std::span<const FormatArgument> arguments) const override;
  using Culture::Format;

  int Compare(std::string_view a, std::string_view b) const override {
    // The method is const and may run on several threads at once, so `call_once` guards the
    // creation. If ICU cannot supply a collator, the pointer stays null and texts are compared
    // byte by byte.
    std::call_once(collatorMade_, [this] {
      UErrorCode status = U_ZERO_ERROR;
      collator_.reset(icu::Collator::createInstance(locale_, status));
      if (U_FAILURE(status)) collator_.reset();
    });
    UErrorCode status = U_ZERO_ERROR;
    const auto piece = [](std::string_view s) {
      return icu::StringPiece(s.data(), static_cast<std::int32_t>(s.size()));
    };
    return collator_ ? collator_->compareUTF8(piece(a), piece(b), status) : a.compare(b);
  }

  std::string ToUpper(std::string_view text) const override {
    return Cased(text, 'a', 'z', [](auto&&... all) { icu::CaseMap::utf8ToUpper(all...); });
  }
  std::string ToLower(std::string_view text) const override {
    return Cased(text, 'A', 'Z', [](auto&&... all) { icu::CaseMap::utf8ToLower(all...); });
  }

 private:
  // `first` and `last` bound the letters that have to change. Upper and lower case ASCII letters
  // differ just in bit 0x20, so 'a' (0x61) becomes 'A' (0x41). Other texts go through ICU, which
  // can change their length, so the result is written through a sink.
  template <class Map>
  std::string Cased(std::string_view text, char first, char last, const Map& map) const {
    if (asciiIsPlain_ && std::all_of(text.begin(), text.end(), [](char c) { return c >= 0; })) {
      std::string result(text);
      for (char& c : result)
        if (c >= first && c <= last) c ^= 0x20;
      return result;
    }
    std::string result;
    icu::StringByteSink<std::string> sink(&result, static_cast<std::int32_t>(text.size()));
    UErrorCode status = U_ZERO_ERROR;
    map(locale_.getName(), 0, icu::StringPiece(text.data(), static_cast<std::int32_t>(text.size())), sink, nullptr,
        status);
    return result;
  }

  std::string Write(const FormatArgument& argument, std::string_view form) const;

  std::string name_;
  icu::Locale locale_;
  NumberSigns signs_;
  bool asciiIsPlain_;
  // Created on first use, because most cultures never sort texts or write dates.
  mutable std::once_flag collatorMade_, datesMade_;
  mutable std::unique_ptr<icu::Collator> collator_;
  mutable DateNames dates_;
};

// Texts ignore the form. Whole numbers without a form skip `DecimalNumber`, and a date without one
// reaches `DateText`, which has its own default.
std::string IcuCulture::Write(const FormatArgument& argument, std::string_view form) const {
  if (const auto* text = std::get_if<std::string>(&argument)) return *text;
  if (const auto* date = std::get_if<DateTime>(&argument)) {
    std::call_once(datesMade_, [this] { dates_ = ReadDateNames(locale_); });
    return DateText(*date, form, dates_);
  }
  if (const auto* integer = std::get_if<std::int64_t>(&argument))
    return form.empty() ? std::to_string(*integer) : DecimalNumber(*integer).Format(form, signs_);
  if (const auto* number = std::get_if<float>(&argument)) return DecimalNumber(*number).Format(form, signs_);
  return DecimalNumber(std::get<double>(argument)).Format(form, signs_);
}

// Copies plain text up to the next brace, then handles either a doubled brace or a placeholder.
// For "{0,8:N0}" the place is "0,8:N0", which splits into form "N0", index 0 and width 8. The
// value 1234 becomes "1,234" in English, and three blanks go before it.
std::string IcuCulture::Format(std::string_view text, std::span<const FormatArgument> arguments) const {
  const auto fail = [&] {
    throw FormatError("The text's placeholders do not match its arguments: " + std::string(text));
  };
  std::string result;
  result.reserve(text.size() + 16 * arguments.size());
  for (std::string_view rest = text; !rest.empty();) {
    const std::size_t brace = std::min(rest.find_first_of("{}"), rest.size());
    result += rest.substr(0, brace);
    rest.remove_prefix(brace);
    // Doubled braces must be tested before placeholders, or "{{" would be parsed as the start of
    // one.
    if (rest.starts_with("{{") || rest.starts_with("}}")) {
      result += rest[0];
      rest.remove_prefix(2);
      continue;
    }
    if (rest.empty()) break;
    const std::size_t end = rest.find('}');
    // A closing brace at position 0 has no opening one, and `npos` means that the opening one is
    // never closed.
    if (end == 0 || end == rest.npos) fail();

    // index[,width][:form]
    std::string_view place = rest.substr(1, end - 1);
    const std::size_t colon = std::min(place.find(':'), place.size());
    const std::string_view form = colon == place.size() ? "" : place.substr(colon + 1);
    place = place.substr(0, colon);
    const std::size_t comma = std::min(place.find(','), place.size());
    const auto index = ParseInteger<std::uint32_t>(place.substr(0, comma));
    const auto width = comma == place.size() ? 0 : ParseInteger<std::int32_t>(place.substr(comma + 1));
    // A missing width counts as 0, while an unreadable one is an error. The limit of 1000 keeps a
    // mistyped width from producing a huge text.
    if (!index || *index >= arguments.size() || !width || std::abs(*width) > 1000) fail();

    const std::string value = Write(arguments[*index], form);
    // UTF-8 continuation bytes have the form 10xxxxxx. Skipping them counts code points, so "é"
    // takes one place although it has two bytes.
    const auto length = std::count_if(value.begin(), value.end(), [](char c) { return (c & 0xC0) != 0x80; });
    const auto blanks = static_cast<std::size_t>(std::max<std::ptrdiff_t>(std::abs(*width) - length, 0));
    if (*width > 0) result.append(blanks, ' ');
    result += value;
    if (*width < 0) result.append(blanks, ' ');
    rest.remove_prefix(end + 1);
  }
  return result;
}

std::atomic<const Culture*> current{nullptr};

}  // namespace

// Unknown names are cached as null too, so ICU is asked once per name. Entries are never removed,
// which keeps the returned pointers valid after the lock is released.
const Culture* Culture::Find(std::string_view name) {
  static std::mutex mutex;
  static std::map<std::string, std::unique_ptr<const Culture>, std::less<>> known;
  const std::scoped_lock lock(mutex);
  if (const auto found = known.find(name); found != known.end()) return found->second.get();
  const icu::Locale locale = icu::Locale::createFromName(std::string(name).c_str());
  // ICU accepts every name. Only real languages have a three-letter code.
  const bool exists = !locale.isBogus() && *locale.getISO3Language();
  auto culture = exists ? std::make_unique<IcuCulture>(std::string(name), locale) : nullptr;
  return known.emplace(name, std::move(culture)).first->second.get();
}

const Culture& Culture::Named(std::string_view name) {
  const Culture* culture = Find(name);
  return culture ? *culture : Invariant();
}

const Culture& Culture::Invariant() {
  static const IcuCulture invariant("", icu::Locale::getEnglish());
  return invariant;
}

// Until a culture has been set, this looks up "en-US" in the cache on each call.
const Culture& Culture::Current() {
  const Culture* culture = current.load(std::memory_order_acquire);
  return culture ? *culture : Named("en-US");
}

// Stores the address and not a copy, so the culture must outlive its use. Those from `Find`,
// `Named` and `Invariant` do. Release and acquire make sure that a reader on another thread sees
// the finished object.
void Culture::SetCurrent(const Culture& culture) { current.store(&culture, std::memory_order_release); }

}  // namespace corvane
