#include "features/launch/MissionHelpDialogController.h"

#include "engine/ui/Text.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "ui/heroes/HeroCollectionPortraitContainer.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void MissionHelpDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("missionSpecificsDescription", missionSpecificsDescription_);
  bind("recommendedHeroesDescription", recommendedHeroesDescription_);
  bind("recommendedHeroes", recommendedHeroes_);
}

void MissionHelpDialogController::Init(const std::string& nodeMissionFilename) {
  const Row help = GameData::Current().missionHelpData.Find(nodeMissionFilename);
  if (!help) return;
  NullSafeSetTextFromLoc(missionSpecificsDescription_, help.GetOr("missionSpecificsDescription", ""));
  NullSafeSetTextFromLoc(recommendedHeroesDescription_, help.GetOr("recommendedHeroesDescription", ""));
  const std::string list = help.GetOr("heroList", "");
  const std::vector<std::string_view> heroes = Split(list, ',');
  for (std::size_t i = 0; i < recommendedHeroes_.size(); ++i) {
    const std::string hero(i < heroes.size() ? heroes[i] : "");
    recommendedHeroes_[i]->Object().SetActive(!hero.empty());
    if (!hero.empty()) recommendedHeroes_[i]->init(hero + "_a", "hero_displayname_" + hero);
  }
}

}  // namespace corvane
