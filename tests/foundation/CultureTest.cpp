/*
 * Checks how Culture writes numbers and dates, compares text and changes its case by the rules of
 * a language. Most tests are tables of a culture, a format text and the expected result, with the
 * text printed on failure to identify the row. Non-ASCII characters are written as escapes, among
 * them the no-break spaces that French grouping and the German percent sign need.
 */
#include "foundation/Culture.h"

#include <gtest/gtest.h>

#include <thread>

#include "foundation/Errors.h"

namespace corvane {
namespace {

TEST(Culture, FormatsNumbersForTheLanguage) {
  struct Case {
    const char* culture;
    const char* text;
    FormatArgument argument;
    const char* result;
  };
  const Case cases[] = {
      {"en-US", "{0}", 1234567, "1234567"},
      {"en-US", "{0:N0}", 1234567, "1,234,567"},
      {"de-DE", "{0:N0}", 1234567, "1.234.567"},
      {"fr-FR", "{0:n0}", -1234567, "-1\u00A0234\u00A0567"},
      {"hi-IN", "{0:N0}", 1234567, "12,34,567"},
      {"en-US", "{0:N}", 999.995, "1,000.00"},
      {"de-DE", "{0}", 0.1f, "0,1"},
      {"en-US", "{0}", 0.1, "0.1"},
      {"en-US", "{0}", 1e15, "1E+15"},
      {"en-US", "{0}", 0.00001, "1E-05"},
      {"en-US", "{0}", 1234.5f, "1234.5"},
      {"en-US", "{0:F3}", -0.0004, "0.000"},
      {"en-US", "{0:F1}", 0.05, "0.1"},
      {"en-US", "{0:N0}", 2.5, "3"},
      {"en-US", "{0:F2}", 1.005, "1.01"},
      {"en-US", "{0:D4}", -42, "-0042"},
      {"en-US", "{0:00}", 7, "07"},
      {"en-US", "{0:0.##}", 12.5, "12.5"},
      {"en-US", "{0:0.##}", 12.0, "12"},
      {"de-DE", "{0:#,##0.0#}", 1234.5, "1.234,5"},
      {"en-US", "{0:#.##}", 0.5, ".5"},
      {"en-US", "{0:#}", 0, ""},
      {"en-US", "{0:0.0%}", 0.125, "12.5%"},
      {"de-DE", "{0:0.##%}", 0.125f, "12,5\u00A0%"},
      {"en-US", "{0:P0}", 0.5, "50%"},
      {"en-US", "{0:P0}", 0.0, "0%"},
      {"de-DE", "{0:P0}", 0.5, "50\u00A0%"},
      {"en-US", "{0:0 'HP'}", 12, "12 HP"},
      {"en-US", "{0:+0;-0}", 5, "+5"},
      {"en-US", "{0:+0;-0}", -5, "-5"},
      {"en-US", "{0:+0;-0}", 0, "+0"},
      {"en-US", "{0:0.0';';(0.0);none}", -1.5, "(1.5)"},
      {"en-US", "{0:0.0';';(0.0);none}", 1.5, "1.5;"},
      {"en-US", "{0:0.0';';(0.0);none}", 0, "none"},
      {"en-US", "{0:0;;none}", -5, "-5"},
      {"en-US", "{0,10:#0.000}|", 1.5, "     1.500|"},
      {"en-US", "{0,-4}|{0,4}", "\u00e9a", "\u00e9a  |  \u00e9a"},
      {"en-US", "{{{0}}}", 1, "{1}"},
      {"no such", "{0:N1}", 1234.56, "1,234.6"},
  };
  for (const Case& c : cases) EXPECT_EQ(Culture::Named(c.culture).Format(c.text, {c.argument}), c.result) << c.text;
}

TEST(Culture, FormatsDatesForTheLanguage) {
  const FormatArgument date = DateTime::FromDate(2024, 3, 5, 16, 7, 9);
  // Quoted words are copied as they stand, so the letters in 'um' are not read as format codes.
  // Russian needs the form of the month's name that is used beside a day.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"en-US", "{0:HH:mm}", "16:07"},
      {"en-US", "{0:h:mm tt, ddd d MMM yyyy}", "4:07 PM, Tue 5 Mar 2024"},
      {"de-DE", "{0:dddd, d. MMMM 'um' H 'Uhr'}", "Dienstag, 5. M\u00e4rz um 16 Uhr"},
      {"en-US", "{0:d}", "3/5/2024"},
      {"de-DE", "{0}", "05.03.2024 16:07:09"},
      {"ru-RU", "{0:d MMMM}", "5 \u043c\u0430\u0440\u0442\u0430"},
  };
  for (const auto& [culture, text, result] : cases)
    EXPECT_EQ(Culture::Named(culture).Format(text, {date}), result) << text;
}

TEST(Culture, RefusesBrokenPlaceholders) {
  // One argument is passed, so {1} is out of range. A lone brace is refused, as a literal one has
  // to be doubled, and so are an unknown format letter and an excessive width.
  for (const char* text : {"{1}", "{", "}", "{}", "{a}", "{-1}", "{0", "{0,x}", "{0:Q}", "a } b", "{0,99999999}"})
    EXPECT_THROW(Culture::Invariant().Format(text, {1}), FormatError) << text;
}

TEST(Culture, ComparesAndConvertsTextForTheLanguage) {
  const Culture& german = Culture::Named("de-DE");
  EXPECT_LT(german.Compare("\u00c4pfel", "Zebra"), 0);
  EXPECT_GT(Culture::Named("sv-SE").Compare("\u00c4pfel", "Zebra"), 0);
  EXPECT_LT(german.Compare("apfel", "Birne"), 0);
  EXPECT_EQ(german.Compare("", ""), 0);
  EXPECT_EQ(german.ToUpper("stra\u00dfe"), "STRASSE");
  EXPECT_EQ(german.ToLower("\u00c4I"), "\u00e4i");
  EXPECT_EQ(Culture::Named("tr-TR").ToUpper("i"), "\u0130");
  // Find reports an unknown name with null, whereas Named, used in the tables above, still returns
  // a culture.
  EXPECT_EQ(Culture::Find("no such"), nullptr);
}

TEST(Culture, CanBeUsedOnSeveralThreads) {
  std::vector<std::thread> threads;
  std::atomic<int> wrong = 0;
  for (int t = 0; t < 4; ++t)
    threads.emplace_back([&] {
      for (int i = 0; i < 200; ++i) {
        // The lookup is inside the loop so that the threads also compete for it. Both cultures
        // group with a dot, so one expected text serves for either.
        const Culture& culture = Culture::Named(i % 2 ? "it-IT" : "pt-BR");
        wrong += culture.Format("{0:N0} {1:yyyy}", {1234, DateTime::FromDate(2020, 1, 1)}) != "1.234 2020";
        wrong += culture.Compare("a", "b") >= 0;
      }
    });
  // The counter is read once all threads have been joined, so no failure can be missed. They only
  // count, and the check is made here.
  for (std::thread& thread : threads) thread.join();
  EXPECT_EQ(wrong, 0);
}

}  // namespace
}  // namespace corvane
