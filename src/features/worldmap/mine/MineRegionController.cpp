#include "features/worldmap/mine/MineRegionController.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "features/quests/QuestManager.h"
#include "features/raids/QxTask.h"
#include "features/worldmap/board/MapUnlockDialog.h"
#include "features/worldmap/mine/GemMine.h"
#include "features/worldmap/mine/StaticMineRegionBillboard.h"
#include "features/worldmap/regions/MineRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {

using enum QxWorldMap_ServerMineNodeState;

void MineRegionController::Bind(engine::Binding& bind) {
  RiftUnlockController::Bind(bind);
  bind("billBoard", billBoard_, engine::Need::Optional);
  bind("readyIndicator", readyIndicator_, engine::Need::Optional);
}

void MineRegionController::OnCreated() {
  RiftUnlockController::OnCreated();
  if (billBoard_) billBoard_->Init({.target = &Object(), .onClicked = [this] { OnClick(); }});
  UpdateState();
  Listen<AddMineRegionMessage>([this](const auto&) { OnShowMineUnlocked(); });
  Listen<RemoveRegionMessage>([this](const auto&) { UpdateState(); });
  Listen<WorldMapUpdatedMessage>([this](const auto&) { UpdateState(); });
}

void MineRegionController::UpdateState() {
  mineRegion_ = LocalPlayer().Get<WorldMap>().GetMineRegion();
  const bool isUsable =
      mineRegion_ && mineRegion_->regionState != QxWorldMap_ServerRegionState::RiftRegionStateInactive;
  SafeSetActive(riftOn, isUsable);
  SafeSetActive(riftOff, !isUsable);
  SafeSetActive(readyIndicator_, mineRegion_ && !mineRegion_->expirationTask());
  SafeSetActive(billBoard_, mineRegion_ != nullptr);
  if (billBoard_) billBoard_->SetRegion(mineRegion_);
}

void MineRegionController::CheckUnlockState(bool isInit) {
  RiftUnlockController::CheckUnlockState(isInit);
  UpdateState();
}

void MineRegionController::OnShowMineUnlocked() {
  UpdateState();
  if (!LocalPlayer().Get<QuestManager>().IntroTutorialsCompleted()) return;
  Run(FadeShroud());
  MapUnlockDialog::ShowFor(Object(), Localized("worldmap_open_region", {Localized("worldmap_mine_title")}));
}

RiftUnlockController::LockedTexts MineRegionController::GetUnlockMessageAndTitle() const {
  const GameData& data = GameData::Current();
  const Row story = data.storyRegionData.Find(data.gameDefs.GetOr(gameDefStoryKeyUnlock, ""));
  return {Localized("worldmap_mine_locked"),
          Localized("worldmap_temple_defeat_to_unlock", {story ? Localized(story.GetOr("title", "")) : std::string()})};
}

void MineRegionController::OnClick() {
  if (!IsUnlocked()) return ShowLocked(GetUnlockMessageAndTitle());
  const auto node = mineRegion_ ? mineRegion_->mineNode() : nullptr;
  if (node && node->NumberOfYields() > 0) return GemMine::ClaimRewards(mineRegion_);
  if (!node || (mineRegion_->expirationTask() && mineRegion_->expirationTask()->IsComplete()))
    return TellPlayer("worldmap_mine_title", "worldmap_mine_inactive");
  if (node->mineState == MineNodeStateOwnedByPlayer) return GemMine::ChooseDefenders(mineRegion_);
  if (node->mineState == MineNodeStateOwnedByEnemy) GemMine::Attack(mineRegion_);
}

}  // namespace corvane
