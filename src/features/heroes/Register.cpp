#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/heroes/HeroDialog.h"
#include "features/heroes/HeroRescueData.h"
#include "features/heroes/HeroRescueDialogController.h"
#include "features/heroes/HeroRescueHUDIcon.h"
#include "features/heroes/HeroViewer.h"
#include "features/heroes/HeroesScreen.h"
#include "features/hud/HudRows.h"
#include "gamedata/FromGameData.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterHeroes() {
  using engine::Templates;
  Templates::Components<HeroRescueHUDIcon, HeroViewer>();
  Templates::Register<HeroesScreen>("HeroesScreen");
  Templates::Register<HeroDialog>("CharacterSummaryDialog");
  Templates::Register<HeroRescueDialogController>("HeroRescue");
  HudRows::Add({.order = 10, .unlockedBy = "main_hud_hero_rescue_unlock", .icon = "HeroRescueHUDIcon", .keys = [] {
                  std::vector<std::string> ids;
                  for (const HeroRescueData* rescue : FromGameData<HeroRescueDataManager>()->ActiveHeroRescues())
                    ids.push_back(rescue->id);
                  return ids;
                }});

  Examples::Add([](HeroRescueDialogController& dialog) { dialog.Init("lost_crew"); });
  Examples::Add([](IHeroSummary& dialog) { dialog.SetCharacter(LocalPlayer().getAllHeroes().front()); });
}

}  // namespace corvane
