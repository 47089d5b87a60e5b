#include "features/worldmap/nodes/BasicNodeVis.h"

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/worldmap/nodes/NodeLaunch.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/controls/SpriteSheetImage.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void BasicNodeVis::Bind(engine::Binding& bind) {
  bind("levelNumberText", levelNumberText);
  bind("button", button);
  bind("newBadge", newBadge, engine::Need::Optional);
  bind("lockedVis", lockedVis);
  bind("effects", effects, engine::Need::Optional);
  bind("selectedVis", selectedVis, engine::Need::Optional);
  bind("unlockedImage", unlockedImage, engine::Need::Optional);
  bind("lockedImage", lockedImage, engine::Need::Optional);
}

void BasicNodeVis::OnCreated() {
  button->onClick.Add([this] { onTapped ? onTapped() : OnNodeClicked(); });
}

void BasicNodeVis::SetUp(Setup setup) {
  setup_ = std::move(setup);
  SafeSetActive(lockedVis, !setup_.unlocked);
  SafeSetActive(lockedImage, !setup_.unlocked);
  SafeSetActive(effects, setup_.unlocked);
  SafeSetActive(unlockedImage, setup_.unlocked);
  SafeSetActive(newBadge, setup_.unlocked && !setup_.attempted);
  button->SetInteractable(setup_.unlocked && setup_.node);
}

void BasicNodeVis::SetLevelNumber(std::int32_t floor, bool showFloor) {
  NullSafeSetText(levelNumberText, showFloor ? std::to_string(floor) : std::string());
}

void BasicNodeVis::SetPictures(const std::string& spriteName) {
  const auto show = [](const engine::Ref<SpriteSheetImage>& image, const std::string& sprite) {
    if (!image) return;
    image->spriteSheet = "temple-icons";
    image->spriteName = sprite;
    image->ReloadSprite();
  };
  show(unlockedImage, spriteName);
  show(lockedImage, spriteName + "_off");
}

void BasicNodeVis::SetSelected(bool selected) { SafeSetActive(selectedVis, selected); }

void BasicNodeVis::OnNodeClicked() {
  if (setup_.node && setup_.unlocked && CheckRequirements()) OpenMissionScreen();
}

bool BasicNodeVis::CheckRequirements() { return NodeLaunch::CheckRequirements(*setup_.region); }

std::string BasicNodeVis::GetLastUsedAttackerOrderID() const {
  return setup_.region ? "region-" + setup_.region->regionID.ToString() : std::string();
}

void BasicNodeVis::OpenMissionScreen(HeroRequirements requirements) {
  MissionLaunchSetup launch;
  launch.type = setup_.missionType;
  launch.missionHelpKey = setup_.node->missionFileName;
  launch.nodeLevel = setup_.node->nodeLevel;
  launch.currencyCost = setup_.node->currencyRequired;
  launch.heroRequirements = std::move(requirements);
  launch.isRaidable = setup_.isRaidable;
  // The button stays alive below the launch screen.
  const std::string& nodeKey = setup_.node->nodeKey;
  NodeLaunch::Open(*setup_.region, nodeKey, NodeTypeData::Of(nodeKey).MissionFileName, GetLastUsedAttackerOrderID(),
                   std::move(launch), Bound(this, [this](const MissionLaunchScreenResult& result) {
                     if (result.raidAmount < 1)
                       BeginBattle(result);
                     else
                       BeginRaid(result);
                   }));
}

}  // namespace corvane
