#include "engine/files/Preferences.h"

#include "engine/Driver.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "support/LogLines.h"

namespace engine {
namespace {

/// Simulates a restart with the same data folder.
void StartAgain(const TemporaryFolder& folder) {
  static const TemporaryFolder elsewhere;
  Files::SetDataFolder(elsewhere.Path());
  Preferences::Has("");
  Files::SetDataFolder(folder.Path());
}

TEST(PreferencesTest, KeepsValuesFromRunToRun) {
  const TemporaryFolder folder;
  Files::SetDataFolder(folder.Path());
  EXPECT_EQ(Preferences::GetInt("visits", 7), 7);
  Preferences::SetInt("visits", -3);
  Preferences::SetFloat("volume", 0.1f);
  Preferences::SetString("name", "Ysolde \"the\" Ä");
  Preferences::SetInt("gone", 1);
  Preferences::Delete("gone");
  StartAgain(folder);
  EXPECT_EQ(Preferences::GetInt("visits"), -3);
  EXPECT_EQ(Preferences::GetFloat("volume"), 0.1f);
  EXPECT_EQ(Preferences::GetString("name"), "Ysolde \"the\" Ä");
  EXPECT_FALSE(Preferences::Has("gone"));
}

TEST(PreferencesTest, SkipsWritingIfNothingChanged) {
  const TemporaryFolder folder;
  Files::SetDataFolder(folder.Path());
  Preferences::SetInt("visits", 1);
  Preferences::Save();
  Files::Delete(folder / "preferences.json");
  Preferences::SetInt("visits", 1);
  Preferences::Save();
  EXPECT_FALSE(Files::Read(folder / "preferences.json"));
}

TEST(PreferencesTest, TheDriverSavesThemAfterEachStepAndOnExit) {
  const TemporaryFolder folder;
  const auto written = [&] { return Files::Read(folder / "preferences.json").value_or(""); };
  {
    Driver driver({.offScreen = true, .dataFolder = folder.Path()});
    Preferences::SetInt("visits", 1);
    driver.RunFor(0.1);
    EXPECT_EQ(written(), "{\"visits\":1}");
    Preferences::SetInt("visits", 2);
  }
  EXPECT_EQ(written(), "{\"visits\":2}");
}

TEST(PreferencesTest, ABrokenFileIsReportedAndIgnored) {
  const corvane::LogLines lines;
  const TemporaryFolder folder;
  Files::Write(folder / "preferences.json", "{\"visits\": ");
  Files::SetDataFolder(folder.Path());
  EXPECT_EQ(Preferences::GetInt("visits", 7), 7);
  EXPECT_TRUE(lines.Contain("FormatError")) << lines.Text();
}

}  // namespace
}  // namespace engine
