/*
 * Sets a localisation service that knows two locales and requests English. German is registered
 * even without texts, and then has an empty table.
 */
#pragma once

#include "foundation/LocalizationService.h"

namespace corvane {

/// Registers a localisation service with these English and German texts.
inline void SpeakWords(std::initializer_list<std::pair<const char*, const char*>> english,
                       std::initializer_list<std::pair<const char*, const char*>> german = {}) {
  auto& service = Services::Set(std::make_shared<LocalizationService>());
  service.SetLocales({{"en_us", "English", "en-US"}, {"de", "Deutsch", "de-DE"}});
  const auto add = [&](const char* locale, const auto& words) {
    TextTable table;
    for (const auto& [key, text] : words) table.Add(key, text);
    // The loader keeps its own copy of the table, since the local one ends with this call.
    service.AddLang(locale, [table] { return table; });
  };
  add("en_us", english);
  add("de", german);
  service.RequestSetLocale("en_us");
}

}  // namespace corvane
