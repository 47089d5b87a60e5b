/*
 * Checks two parts of the battle screen. The stage banner answers a message by fading in, staying
 * and vanishing, and then reports completion. The ability bar shows a hero's active abilities and
 * sends a request when a usable one is tapped. The tests listen through EventManager and read the
 * scene objects, while the driver moves time forward.
 */
#include "battleview/hud/BattleHUDs.h"

#include "account/Player.h"
#include "battle/abilities/Ability.h"
#include "battle/flow/events.h"
#include "battle/units/Character.h"
#include "battleview/hud/MissionAbilityHUD.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

class BattleHUDsTest : public PlayerTest {
 protected:
  template <class HUD>
  HUD& Show(const char* key) {
    RegisterWidgets();
    engine::Templates::Register<HUD>(key);
    engine::SceneObject& object = engine::Templates::Build(key, nullptr);
    object.SetActive(true);
    return *object.Get<HUD>();
  }
};

TEST_F(BattleHUDsTest, TheStageBeginsWhenItsBannerHasGone) {
  auto& hud = Show<StageHUD>("StageHUD");
  int completed = 0;
  const auto subscription = EventManager::Listen<StageTransitionCompleteMessage>([&](const auto&) { ++completed; });
  // The opening angle bracket of the title is escaped, so that it is shown and not read as markup.
  EventManager::Fire(StageTransitionBeginMessage("<b> against Ember", 2));
  engine::SceneObject& banner = *hud.Object().Find("stageTransit");
  EXPECT_EQ(banner.Find("transitMissionNameText")->Get<engine::Text>()->GetText(), "<lt>b> against Ember")
      << "replays have the names of their players";
  const auto opacity = [&] { return banner.Get<engine::CanvasGroup>()->Opacity(); };
  // A tenth of a second in, the banner is about 0.4 opaque. After one second it is fully visible,
  // and after 2.2 it has gone and completion has been reported once.
  driver.RunFor(0.1);
  EXPECT_NEAR(opacity(), 0.4f, 0.15f);
  driver.RunFor(0.9);
  EXPECT_EQ(opacity(), 1);
  EXPECT_EQ(completed, 0);
  driver.RunFor(1.2);
  EXPECT_FALSE(banner.ActiveSelf());
  EXPECT_EQ(completed, 1);
}

TEST_F(BattleHUDsTest, AbilitiesShowWhetherTheyCanBeUsed) {
  auto& hud = Show<MissionAbilityHUD>("MissionAbilityHUD");
  const auto hero = Character::factoryFromHeroString("knight_fire 5 30 false 1");
  hero->uniqueID = Key(10);
  hero->ReloadAbilities();
  std::vector<Ability*> active;
  // Slots follow this filtered list, not hero->Abilities: the slot ability is active[0] and
  // ability1 is active[1]. The message carries the ability's own indexID, which can differ from
  // the slot number.
  for (const auto& ability : hero->Abilities)
    if (!ability->passive && ability->rules().ShowInCombat) active.push_back(ability.get());
  ASSERT_GE(active.size(), 2u);

  std::string asked;
  const auto subscription = EventManager::Listen<CharacterRequestUseAbilityMessage>(
      [&](const auto& message) { asked += std::to_string(message.abilityIndexID) + ' '; });
  const auto tap = [&](const char* slot) { hud.Object().Find(slot)->Find("button")->Get<engine::Button>()->Click(); };
  const auto shows = [&](const char* path) { return hud.Object().Find(path)->ActiveSelf(); };

  hud.setCharacter(hero);
  EXPECT_TRUE(shows("ability/selectedOverlay"));
  // Cleared because setCharacter may itself ask for the first ability; just the tap should be
  // counted.
  asked.clear();
  tap("ability1");
  EXPECT_EQ(asked, std::to_string(active[1]->indexID) + ' ');
  EXPECT_TRUE(shows("ability1/selectedOverlay"));
  EXPECT_FALSE(shows("ability/selectedOverlay"));
  EXPECT_EQ(hud.Object().Find("abilityNameText")->Get<engine::Text>()->GetText(), active[1]->name());

  // Abilities on cooldown, and all but the first one of silenced heroes, only show their description.
  active[1]->cooldownRemaining = 2;
  hud.setCharacter(hero);
  asked.clear();
  tap("ability1");
  EXPECT_EQ(asked, "");
  EXPECT_TRUE(shows("ability/selectedOverlay"));
  EXPECT_TRUE(shows("abilityDescriptionPanel"));
  // The cooldown is taken back, so that the overlay on the second slot can be put down to the
  // silence.
  active[1]->cooldownRemaining = 0;
  hero->IsSilenced = true;
  hud.setCharacter(hero);
  EXPECT_TRUE(shows("ability1/specialIconOverlay"));
  EXPECT_FALSE(shows("ability/specialIconOverlay"));

  hero->teamType = TeamType::Opponent;
  // The bar hides itself for an opponent's hero, even though it was open a moment ago.
  hud.setCharacter(hero);
  EXPECT_FALSE(hud.Object().ActiveSelf());
}

}  // namespace
}  // namespace corvane
