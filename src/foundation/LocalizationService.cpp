#include "foundation/LocalizationService.h"

#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"

namespace corvane {

void LocalizationService::SetLocales(const std::vector<LocaleInfo>& locales) {
  locales_.clear();
  for (const LocaleInfo& info : locales) {
    const auto earlier = std::find_if(locales_.begin(), locales_.end(),
                                      [&](const LocaleInfo& other) { return other.locale == info.locale; });
    if (earlier == locales_.end())
      locales_.push_back(info);
    else
      *earlier = info;
  }
}

const LocaleInfo* LocalizationService::GetLocaleInfo(std::string_view locale) const {
  for (const LocaleInfo& info : locales_)
    if (info.locale == locale) return &info;
  return nullptr;
}

std::string LocalizationService::GetValidLocale(std::string_view desired) const {
  std::string locale = Culture::Invariant().ToLower(desired);
  std::replace(locale.begin(), locale.end(), '-', '_');
  if (GetLocaleInfo(locale)) return locale;
  locale.resize(std::min(locale.find('_'), locale.size()));
  return GetLocaleInfo(locale) ? locale : DEFAULT_LOCALE;
}

void LocalizationService::RequestSetLocale(std::string_view desired) {
  if (desired == currentLocale_) return;
  currentLocale_ = GetValidLocale(desired);
  for (auto& [locale, language] : languages_)
    if (locale != currentLocale_ && locale != "default") language.texts.reset();
  const LocaleInfo* info = GetCurrentLocaleInfo();
  if (const Culture* culture = info ? Culture::Find(info->culture) : nullptr) Culture::SetCurrent(*culture);
}

void LocalizationService::AddLang(std::string locale, std::function<TextTable()> load) {
  languages_[std::move(locale)] = {std::move(load), std::nullopt};
}

std::string LocalizationService::Look(std::string_view locale, std::string_view key) {
  const auto found = languages_.find(locale);
  if (found == languages_.end()) return {};
  Language& language = found->second;
  if (!language.texts) {
    // A language that fails to load stays empty, so the error is reported only once and other sources are used.
    language.texts.emplace();
    Logger::Guard([&] { language.texts = language.load(); });
  }
  return WithLineFeeds(language.texts->Find(key).value_or(""));
}

std::string LocalizationService::GetLocalizedString(std::string_view key, std::span<const FormatArgument> arguments) {
  std::string text = Look(currentLocale_, key);
  if (text.empty()) text = Look("default", key);
  if (text.empty() && fallback_) text = fallback_(key);
  if (text.empty() || arguments.empty()) return text;
  try {
    return Culture::Current().Format(text, arguments);
  } catch (const Error&) {
    Logger::Error("localized string format error.", Logger::LocalAndRemote,
                  {{"locale", currentLocale_}, {"key", std::string(key)}});
    return text;
  }
}

}  // namespace corvane
