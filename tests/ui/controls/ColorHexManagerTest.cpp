/*
 * Looks up element colours in a small table, by enum value and by name, including an empty and a
 * missing entry.
 */
#include "gamedata/GameData.h"
#include "ui/controls/ColorHexManager.h"

#include <gtest/gtest.h>

#include "support/LogLines.h"
#include "support/SmallGameData.h"

namespace corvane {

TEST(ColorHexManager, FindsColoursByElement) {
  GameData::SetCurrent(SmallGameData(
      {{"colorhex_data", "colorKey,colorHex\nelement_water,#0080FF\nelement_fire,\nelement_dark,#12345678"}}));
  const LogLines log;
  const engine::Color none{0, 0, 0, 0};
  EXPECT_EQ(ColorHexManager::ColorFromElement(ElementType::Water), (engine::Color{0, 128, 255}));
  // With eight digits, the last two are the opacity.
  EXPECT_EQ(ColorHexManager::ColorFromElement("Dark"), (engine::Color{0x12, 0x34, 0x56, 0x78}));
  EXPECT_EQ(ColorHexManager::ColorFromElement(ElementType::Fire), none);
  // An empty colour is not logged but a missing row is, so this check has to come before the next
  // lookup.
  EXPECT_EQ(log.Text(), "");
  EXPECT_EQ(ColorHexManager::ColorFromElement(ElementType::Light), none);
  EXPECT_TRUE(log.Contain("Can't find hexcolor"));
  GameData::SetCurrent(nullptr);
}

}  // namespace corvane
