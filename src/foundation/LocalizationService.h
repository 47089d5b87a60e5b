#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Culture.h"
#include "foundation/Services.h"
#include "foundation/TextTable.h"

namespace corvane {

/// A language that the player can choose.
struct LocaleInfo {
  std::string locale;       ///< en_us
  std::string displayName;  ///< as the language calls itself
  std::string culture;      ///< en-US: how numbers and dates are written
};

/// Gives every text that the player reads, by its key and in the player's language. Main thread only.
class LocalizationService : public IService {
 public:
  static constexpr const char* DEFAULT_LOCALE = "en_us";

  // --- languages ---
  void SetLocales(const std::vector<LocaleInfo>& locales);
  const std::vector<LocaleInfo>& GetAvailableLocales() const { return locales_; }
  const LocaleInfo* GetLocaleInfo(std::string_view locale) const;
  const LocaleInfo* GetCurrentLocaleInfo() const { return GetLocaleInfo(currentLocale_); }
  const std::string& GetCurrentLocale() const { return currentLocale_; }
  /// Switches to the nearest language there is: pt-BR to pt_br, else to pt, else to en_us.
  void RequestSetLocale(std::string_view desired);

  // --- where the texts come from ---
  /// Forgets all language tables.
  void Init() { languages_.clear(); }
  /// All texts of one language, or those of "default", which serve where the language has none. They are loaded when
  /// they are first needed, and again after another language was chosen in between.
  void AddLang(std::string locale, std::function<TextTable()> load);
  /// Asked for a key that no table knows.
  void SetLocalizationFallback(std::function<std::string(std::string_view key)> fallback) {
    fallback_ = std::move(fallback);
  }

  /// The text of the key, empty when there is none. Arguments take their places in it, {0} and so on; when they don't
  /// fit, that is reported and the text comes as it is.
  std::string GetLocalizedString(std::string_view key, std::span<const FormatArgument> arguments = {});
  std::string GetLocalizedString(std::string_view key, std::initializer_list<FormatArgument> arguments) {
    return GetLocalizedString(key, std::span(arguments.begin(), arguments.size()));
  }

  void OnDestroy() override { Init(); }

 private:
  struct Language {
    std::function<TextTable()> load;
    std::optional<TextTable> texts;
  };

  std::string Look(std::string_view locale, std::string_view key);
  std::string GetValidLocale(std::string_view desired) const;

  std::vector<LocaleInfo> locales_;
  std::map<std::string, Language, std::less<>> languages_;
  std::function<std::string(std::string_view)> fallback_;
  std::string currentLocale_ = DEFAULT_LOCALE;
};

}  // namespace corvane
