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
  std::string locale;       ///< for example "en_us"
  std::string displayName;  ///< the language's name for itself
  std::string culture;      ///< for example "en-US"; decides how numbers and dates are written
};

/// Finds the texts of the game by key, in the player's language. Main thread only.
class LocalizationService : public IService {
 public:
  static constexpr const char* DEFAULT_LOCALE = "en_us";

  // --- languages ---
  void SetLocales(const std::vector<LocaleInfo>& locales);
  const std::vector<LocaleInfo>& GetAvailableLocales() const { return locales_; }
  const LocaleInfo* GetLocaleInfo(std::string_view locale) const;
  const LocaleInfo* GetCurrentLocaleInfo() const { return GetLocaleInfo(currentLocale_); }
  const std::string& GetCurrentLocale() const { return currentLocale_; }
  /// Selects the closest available language: pt-BR becomes pt_br, otherwise pt, otherwise en_us.
  void RequestSetLocale(std::string_view desired);

  // --- sources of texts ---
  /// Removes all language tables.
  void Init() { languages_.clear(); }
  /// Adds the texts of a language. The language "default" fills the gaps of the others. Texts are loaded on first use,
  /// and again if the player chose another language in between.
  void AddLang(std::string locale, std::function<TextTable()> load);
  /// Called for keys that no table contains.
  void SetLocalizationFallback(std::function<std::string(std::string_view key)> fallback) {
    fallback_ = std::move(fallback);
  }

  /// Returns an empty text for unknown keys. Arguments fill the places {0}, {1} and so on. If they don't fit, the error
  /// is reported and the text returned unchanged.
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
