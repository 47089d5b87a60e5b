#include "features/worldmap/story/StoryNodeCell.h"

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/launch/StageEnemies.h"
#include "features/quests/QuestManager.h"
#include "features/worldmap/board/FestivalWidget.h"
#include "features/worldmap/board/Indicators.h"
#include "features/worldmap/nodes/NodeBattle.h"
#include "features/worldmap/nodes/NodeLaunch.h"
#include "features/worldmap/nodes/NodeRaid.h"
#include "foundation/Localized.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

void Play(const StoryRegion& region, const std::string& nodeKey, const MissionLaunchScreenResult& launch) {
  QxMission_BeginStoryMissionRequest request;
  request.regionKey = region.regionKey;
  request.nodeKey = nodeKey;
  request.characterIDs = launch.selectedHeroIDs;
  request.allyIDs = launch.allyHeroIDs;
  request.airshipID = launch.selectedAirshipID;
  NodeBattle{.launch = launch}.Begin(std::move(request));
}

}  // namespace

void StoryNodeCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("titleText", titleText_);
  bind("nameText", nameText_, engine::Need::Optional);
  bind("battleButton", battleButton_);
  bind("againButton", againButton_, engine::Need::Optional);
  bind("wonMark", wonMark_, engine::Need::Optional);
  bind("lockedButton", lockedButton_);
  bind("badge", badge_, engine::Need::Optional);
  bind("enemyPortraits", enemyPortraits_);
  bind("endCapImage", endCapImage_, engine::Need::Optional);
  bind("widget", widget_, engine::Need::Optional);
}

void StoryNodeCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  for (const auto& button : {battleButton_, againButton_})
    if (button) button->onClick.Add([this] { CheckRequirements(); });
}

bool StoryNodeCell::IsNodeNewlyUnlocked() const {
  return region_ && region_->completedDifficulties.empty() && index_ == region_->highestNodeIndex;
}

void StoryNodeCell::SetNode(std::shared_ptr<StoryRegion> region, StoryRegion::Node node, int index) {
  region_ = std::move(region);
  node_ = std::move(node);
  index_ = index;
  NullSafeSetText(titleText_, std::to_string(index + 1));
  const NodeTypeData type = NodeTypeData::Of(node_->nodeKey);
  NullSafeSetTextFromLoc(nameText_, type.TitleKey);
  SafeSetActive(lockedButton_, !node_->unlocked);
  const bool isWon = node_->unlocked && region_->IsNodeRaidable(node_->nodeKey);
  SafeSetActive(wonMark_, isWon);
  SafeSetActive(battleButton_, node_->unlocked && !(isWon && againButton_));
  SafeSetActive(againButton_, isWon);
  const std::int32_t energy = region_->CurrencyCostForNodeKey(node_->nodeKey);
  for (const auto& button : {battleButton_, againButton_})
    if (engine::Text* caption = button ? GetTextLabel(button) : nullptr)
      caption->SetText(energy < 1 ? Localized("worldmap_story_battle_free")
                                  : Localized("worldmap_story_battle_energy_cost", {energy}));
  SafeSetSpriteAsync(endCapImage_, "atlas-worldmap",
                     Localized("story_region_default_loot_" + std::to_string(index + 1)));
  SafeSetActive(
      badge_, node_->unlocked && IsNodeNewlyUnlocked() && LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted());

  const Row indicator = FindIndicator(node_->nodeKey);
  SafeSetActive(widget_, bool(indicator));
  if (indicator && widget_)
    widget_->SafeInitIcon(indicator.GetOr("iconBundle", ""), indicator.GetOr("icon", ""), nullptr);

  for (const auto& portrait : enemyPortraits_) SafeSetActive(portrait, false);
  NodeLaunch::LoadMission(type.MissionFileName,
                          Bound(this, [this, node = node_](const std::shared_ptr<const MissionXML>& mission) {
                            if (mission && node == node_) ShowEnemies(*mission);  // the cell may show another node now
                          }));
}

void StoryNodeCell::ShowEnemies(const MissionXML& mission) {
  if (mission.Stages.empty()) return;
  ShowCharacters(enemyPortraits_, StageEnemies::Of(mission, mission.Stages.back(), node_->nodeLevel));
}

void StoryNodeCell::CheckRequirements() {
  if (node_ &&
      NodeLaunch::CheckRequirements(*region_, region_->ChecksMortalInventory(), region_->ChecksSpiritInventory()))
    OpenMissionScreen();
}

void StoryNodeCell::OpenMissionScreen() {
  const bool isRaidable = region_->IsNodeRaidable(node_->nodeKey);
  MissionLaunchSetup setup;
  setup.type = isRaidable ? MissionType::StoryBattleOrRaid : MissionType::StoryBattle;
  setup.nodeLevel = node_->nodeLevel;
  setup.currencyCost = region_->CurrencyCostForNodeKey(node_->nodeKey);
  setup.heroRequirements = node_->reqHeroes;
  setup.isRaidable = isRaidable;
  setup.noXPCheck = [region = region_](const std::vector<std::shared_ptr<BattleEntity>>& heroes) {
    auto without = heroes;
    std::erase_if(without, [&](const auto& hero) { return !hero || region->AwardsXPToElement(hero->Element); });
    return without;
  };
  NodeLaunch::Open(*region_, node_->nodeKey, NodeTypeData::Of(node_->nodeKey).MissionFileName,
                   "story-" + node_->nodeKey, std::move(setup),
                   [region = region_, nodeKey = node_->nodeKey](const MissionLaunchScreenResult& launch) {
                     if (launch.raidAmount < 1)
                       Play(*region, nodeKey, launch);
                     else
                       NodeRaid{.region = region, .nodeKey = nodeKey, .launch = launch}.Begin();
                   });
}

}  // namespace corvane
