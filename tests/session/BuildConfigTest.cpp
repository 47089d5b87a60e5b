/*
 * Follows one setting through the sources of BuildConfig: loaded defaults, environment variables
 * and explicit Set calls. The values are shared by the whole process, so the steps build on each
 * other and their order matters.
 */
#include "session/BuildConfig.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/files/Files.h"
#include "engine/files/Preferences.h"

namespace corvane {
namespace {

TEST(BuildConfig, LaterSourcesWin) {
  engine::Files::SetDataFolder({});
  BuildConfig::Load();
  EXPECT_EQ(BuildConfig::GetFloatConfigValue("BATTLE_SPEED_MULTIPLIER"), 1);
  EXPECT_TRUE(BuildConfig::GetStrConfigValue("PLATFORM_CANVAS_URL").starts_with("https://"));
  EXPECT_EQ(BuildConfig::GetStrConfigValue("FORCE_SERVER_IP"), "");
  EXPECT_FALSE(BuildConfig::GetBoolConfigValue("no such"));

  setenv("CORVANE_BATTLE_SPEED_MULTIPLIER", "2.5", 1);
  setenv("CORVANE_COMBAT_DEBUG", "True", 1);
  BuildConfig::Load();
  // The values were read during Load, so they stay in force after the variables are gone.
  unsetenv("CORVANE_BATTLE_SPEED_MULTIPLIER");
  unsetenv("CORVANE_COMBAT_DEBUG");
  EXPECT_EQ(BuildConfig::GetFloatConfigValue("BATTLE_SPEED_MULTIPLIER"), 2.5f);
  EXPECT_TRUE(BuildConfig::GetBoolConfigValue("COMBAT_DEBUG"));

  BuildConfig::Set("BATTLE_SPEED_MULTIPLIER=4");
  BuildConfig::DisableTutorial();
  EXPECT_EQ(BuildConfig::GetIntConfigValue("BATTLE_SPEED_MULTIPLIER"), 4);
  // Setting an unknown name throws, whereas reading one as a bool above just gives false.
  EXPECT_THROW(BuildConfig::Set("BATTLE_SPED=4"), ArgumentError);

  engine::Preferences::SetInt("ENABLE_TIMED_DIALOGS", 2);
  BuildConfig::Load();
  engine::Preferences::Delete("ENABLE_TIMED_DIALOGS");
  EXPECT_FALSE(BuildConfig::GetBoolConfigValue("ENABLE_TIMED_DIALOGS"));
  EXPECT_FALSE(BuildConfig::GetBoolConfigValue("FORCE_NO_TUTORIAL"));
  // Loads again without the preference, so that later tests don't inherit this state.
  BuildConfig::Load();
}

}  // namespace
}  // namespace corvane
