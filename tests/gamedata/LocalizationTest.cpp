/*
 * Checks which locale is chosen at start and where a text is then looked up. The locale comes from
 * the stored choice of the player, then the build settings, then the device; texts come from the
 * database first and the built-in ones after it. Services, settings, device and culture are shared
 * by the whole process, so the fixture sets up a fresh service before a test and resets them
 * afterwards.
 */
#include "gamedata/Localization.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/LocalizationService.h"
#include "foundation/Table.h"
#include "gamedata/GameDatabase.h"
#include "session/BuildConfig.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

using engine::Files;

class LocalizationTest : public testing::Test {
 protected:
  LocalizationTest() {
    Files::SetDataFolder({});
    BuildConfig::Load();
    Services::Set(std::make_shared<LocalizationService>());
  }
  ~LocalizationTest() override {
    Services::DeleteAll();
    BuildConfig::Load();
    engine::Device::Current().locale = "en_US";
    Culture::SetCurrent(Culture::Named("en-US"));
  }

  std::string Text(const char* key) { return Services::Get<LocalizationService>().GetLocalizedString(key); }
  std::string Locale() {
    // The choice is made while loading, so each change to a setting needs a new load before it
    // shows.
    LoadResourcesLocalization();
    return Services::Get<LocalizationService>().GetCurrentLocale();
  }

  const LogLines log;
};

TEST_F(LocalizationTest, ThePlayersChoiceWinsOverSettingsAndDevice) {
  // A region without texts of its own is reduced to its language: 'de_AT' becomes 'de'.
  engine::Device::Current().locale = "de_AT";
  EXPECT_EQ(Locale(), "de");
  BuildConfig::Set("FORCE_SYSTEM_LOCALE=en_us");
  EXPECT_EQ(Locale(), "en_us");
  engine::Preferences::SetString("user_locale", "de");
  EXPECT_EQ(Locale(), "de");
}

TEST_F(LocalizationTest, TheDatabaseWinsOverBuiltInTexts) {
  engine::Device::Current().locale = "de";
  LoadResourcesLocalization();
  EXPECT_EQ(Text("login_connecting"), "Verbindung wird aufgebaut ...");
  // A key without a text in any source is returned as it is.
  EXPECT_EQ(Text("knight"), "knight");

  const engine::TemporaryFolder folder;
  const Table texts("texts", "key,en_us,de\nknight,Knight,Ritter\nqueen,Queen,\n", Table::Cells::Plain);
  Files::Write(folder / "game.db", GameDatabase::Make({&texts, 1}, {}));
  UseTextsOf(std::make_shared<GameDatabase>(folder / "game.db"));
  EXPECT_EQ(Text("knight"), "Ritter");
  // The German cell is empty, so the English text is used instead of the key.
  EXPECT_EQ(Text("queen"), "Queen");
  EXPECT_EQ(Text("login_connecting"), "Verbindung wird aufgebaut ...");
  // The hyphenated form is accepted too, and the new locale still reads from the database set
  // above.
  Services::Get<LocalizationService>().RequestSetLocale("en-US");
  EXPECT_EQ(Text("knight"), "Knight");
}

}  // namespace
}  // namespace corvane
