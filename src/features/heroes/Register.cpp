#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "features/festivals/EventActions.h"
#include "features/heroes/AbilityPanel.h"
#include "features/heroes/BarracksPanels.h"
#include "features/heroes/BarracksScreenController.h"
#include "features/heroes/CharacterSummaryDialog.h"
#include "features/heroes/CommanderSkillsScreenController.h"
#include "features/heroes/EquipmentPanel.h"
#include "features/heroes/HeroCollectionDialogs.h"
#include "features/heroes/HeroRatingManager.h"
#include "features/heroes/HeroRatingPanel.h"
#include "features/heroes/HeroRescueData.h"
#include "features/heroes/HeroRescueDialogController.h"
#include "features/heroes/HeroRescueHUDIcon.h"
#include "features/heroes/HeroViewer.h"
#include "features/heroes/RankHelpDialog.h"
#include "features/heroes/ReserveBarracksScreenController.h"
#include "features/hud/HudRows.h"
#include "gamedata/FromGameData.h"
#include "gamedata/HeroLookups.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void RegisterHeroes() {
  using engine::Templates;
  Templates::Components<AbilityPanel, Barracks_InfoPanel, CommanderSkillsCountControl, EquipmentPanel, HeroRatingPanel,
                        HeroRescueHUDIcon, HeroViewer, UnseenCharacterCountControl>();
  Templates::Register<BarracksScreenController>("Barracks");
  Templates::Register<ReserveBarracksScreenController>("ReserveBarracks");
  Templates::Register<CommanderSkillsScreenController>("CommanderSkills");
  Templates::Register<CharacterSummaryDialog>("CharacterSummaryDialog");
  Templates::Register<CharacterSummaryDialogCombat>("CharacterSummaryDialogCombat");
  Templates::Register<HeroCollectionDialogController>("HeroCollection");
  Templates::Register<AllstarHeroCollectionDialogController>("AllStarCollection");
  Templates::Register<HeroCollectionCharacterSummaryDialog>("HeroCollectionHeroInfo");
  Templates::Register<HeroRatingDialog>("HeroRating");
  Templates::Register<RankHelpDialog>("RankHelp");
  Templates::Register<HeroRescueDialogController>("HeroRescue");
  FeatureManager::Add<HeroRatingManager>();
  EventActions::Add(
      "allstarcollection",
      [](const EventActions::Action& action) {
        ScreenDirector::Director().PushDialogWithKey("AllStarCollection",
                                                     [action](AllstarHeroCollectionDialogController& dialog) {
                                                       dialog.SetHeroGroup(action.subData);
                                                       action.onDone();
                                                     });
      },
      "AllStarCollection");
  HudRows::Add({.column = HudRow::Column::Bottom,
                .order = -1,
                .unlockedBy = "main_hud_right_buttons_unlock",
                .icon = "HudHeroes",
                .text = "hud_heroes",
                .sprite = "atlas-hud/heroes",
                .badge = "UnseenCharacterCountControl",
                .opens = "Barracks"});
  HudRows::Add({.order = 0, .unlockedBy = "main_hud_hero_rescue_unlock", .icon = "HeroRescueHUDIcon", .keys = [] {
                  std::vector<std::string> ids;
                  for (const HeroRescueData* rescue : FromGameData<HeroRescueDataManager>()->ActiveHeroRescues())
                    ids.push_back(rescue->id);
                  return ids;
                }});

  Examples::Add([](HeroRescueDialogController& dialog) { dialog.Init("lost_crew"); });
  Examples::Add([](IHeroSummary& dialog) { dialog.SetCharacter(LocalPlayer().getAllHeroes().front()); });
  Examples::Add([](IHeroesOfBattle& dialog) {
    const auto& own = LocalPlayer().getAllHeroes();
    const IHeroesOfBattle::Heroes team(own.begin(), own.begin() + std::min<std::ptrdiff_t>(5, std::ssize(own)));
    dialog.Setup(team, team);
  });
  Examples::Add([](HeroRatingDialog& dialog) { dialog.Init(LocalPlayer().getAllHeroes().front()->BaseXMLName); });
  Examples::Add([](AllstarHeroCollectionDialogController& dialog) { dialog.SetHeroGroup("group_mystical"); });
  Examples::Add([](IHeroCollectionInfo& dialog) {
    dialog.SetCharacterFromTemplate(*GetHeroCollectionTemplate("knight_fire"), true, true);
  });
  Examples::Add([](RankHelpDialog& dialog) { dialog.SetHero(*LocalPlayer().getAllHeroes().front()); });
}

}  // namespace corvane
