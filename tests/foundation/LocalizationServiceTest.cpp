/*
 * Checks how a language is chosen, where a text is looked up and how its arguments are formatted.
 * A lookup tries the table of the current language, then the table named "default", then the
 * fallback function. Changing the language also changes the process-wide culture, which decides
 * about number formats.
 */
#include "foundation/LocalizationService.h"

#include <gtest/gtest.h>

#include "foundation/Errors.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TextTable Texts(std::initializer_list<std::pair<const char*, const char*>> texts) {
  TextTable table;
  for (const auto& [key, text] : texts) table.Add(key, text);
  return table;
}

class LocalizationServiceTest : public testing::Test {
 protected:
  LocalizationServiceTest() {
    // The second "de" entry replaces the first, which leaves three locales and gives German a
    // known culture.
    service.SetLocales({{"en_us", "English", "en-US"},
                        {"de", "Deutsch", "none yet"},
                        {"de", "Deutsch", "de-DE"},
                        {"pt", "Portugu\u00eas", "no such"}});
  }
  // The culture outlives the service, so it is put back for the tests that follow.
  ~LocalizationServiceTest() override { Culture::SetCurrent(Culture::Named("en-US")); }

  LocalizationService service;
};

TEST_F(LocalizationServiceTest, ChoosesTheClosestLanguage) {
  // The requests run on one service in this order, so each starts from the choice before it. Case,
  // separator and region may differ, as in "PT_br" for "pt"; a language without a match leads to
  // en_us.
  const std::pair<const char*, const char*> cases[] = {
      {"de-DE", "de"}, {"PT_br", "pt"}, {"ja", "en_us"}, {"de", "de"}, {"en-US", "en_us"}, {"de", "de"}, {"", "en_us"}};
  for (const auto& [desired, chosen] : cases) {
    service.RequestSetLocale(desired);
    EXPECT_EQ(service.GetCurrentLocale(), chosen) << desired;
  }
  EXPECT_EQ(service.GetAvailableLocales().size(), 3u);
}

TEST_F(LocalizationServiceTest, LooksInTheLanguageThenTheDefaultThenTheFallback) {
  // A backslash followed by n in a table stands for a line break, as the expected "B\nB" below
  // shows.
  service.AddLang("default", [] { return Texts({{"a", "A"}, {"b", "B\\nB"}, {"c", "C"}}); });
  // The later of two equal keys wins, and an empty text counts as missing, so "b" comes from the
  // default table.
  service.AddLang("de", [] { return Texts({{"a", "old"}, {"b", ""}, {"a", "\u00c4"}}); });
  EXPECT_EQ(service.GetLocalizedString("x"), "");
  service.SetLocalizationFallback([](std::string_view key) { return std::string(key); });

  EXPECT_EQ(service.GetLocalizedString("a"), "A");
  service.RequestSetLocale("de");
  EXPECT_EQ(service.GetLocalizedString("a"), "\u00c4");
  EXPECT_EQ(service.GetLocalizedString("b"), "B\nB");
  EXPECT_EQ(service.GetLocalizedString("x"), "x");
  service.Init();
  // Init has dropped the tables but kept the fallback, which returns the key itself.
  EXPECT_EQ(service.GetLocalizedString("a"), "a");
}

TEST_F(LocalizationServiceTest, ArgumentsFollowTheCulture) {
  service.AddLang("default", [] { return Texts({{"gold", "{0:N0} Gold"}, {"bad", "{1}"}}); });
  EXPECT_EQ(service.GetLocalizedString("gold", {1234567}), "1,234,567 Gold");
  service.RequestSetLocale("de");
  EXPECT_EQ(service.GetLocalizedString("gold", {1234567}), "1.234.567 Gold");
  service.RequestSetLocale("pt");  // its culture is unknown, so the last one stays
  EXPECT_EQ(service.GetLocalizedString("gold", {1234567}), "1.234.567 Gold");

  LogLines log;
  // A missing text is no formatting error, so nothing is logged. One that refers to an absent
  // argument is returned unformatted and reported.
  EXPECT_EQ(service.GetLocalizedString("none", {1}), "");
  EXPECT_EQ(log.Text(), "");
  EXPECT_EQ(service.GetLocalizedString("bad", {1}), "{1}");
  EXPECT_TRUE(log.Contain("localized string format error."));
}

TEST_F(LocalizationServiceTest, ATableThatFailsToLoadIsReportedOnceAndSkipped) {
  int loads = 0;
  // The counter shows that a failed table is not loaded a second time. The log opened below
  // catches the message because loading waits for the first lookup.
  service.AddLang("en_us", [&]() -> TextTable { throw Error("broken table " + std::to_string(++loads)); });
  service.AddLang("default", [] { return Texts({{"a", "A"}}); });
  LogLines log;
  EXPECT_EQ(service.GetLocalizedString("a"), "A");
  EXPECT_EQ(service.GetLocalizedString("a"), "A");
  EXPECT_EQ(loads, 1);
  EXPECT_TRUE(log.Contain("broken table"));
}

}  // namespace
}  // namespace corvane
