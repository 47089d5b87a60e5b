#include "features/worldmap/rifts/ExploreRegionController.h"

#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "features/hud/HudRows.h"
#include "features/notifications/NotificationsManager.h"
#include "features/worldmap/board/MapUnlockDialog.h"
#include "features/worldmap/mine/GemMineBattleTeam.h"
#include "features/worldmap/mine/MineRegionController.h"
#include "features/worldmap/mine/StaticMineRegionBillboard.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/rifts/EpicRegionBillboard.h"
#include "features/worldmap/rifts/RiftExploreDialogController.h"
#include "features/worldmap/rifts/RiftSummonScreenDialogController.h"
#include "features/worldmap/rifts/events.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using enum QxWorldMap_ServerRegionState;

void ExploreRegionController::Bind(engine::Binding& bind) {
  bind("unexploredSign", unexploredSign_, engine::Need::Optional);
  bind("exploredSign", exploredSign_, engine::Need::Optional);
  bind("currencyFullIndicator", currencyFullIndicator, engine::Need::Optional);
}

void ExploreRegionController::OnCreated() { SafeSetActive(currencyFullIndicator, false); }

void ExploreRegionController::OnDestroyed() {
  if (billboard_) billboard_->Destroy();
}

void ExploreRegionController::SetRegion(std::shared_ptr<ExploreRegion> region) {
  SpawnedRegion::SetRegion(std::move(region));
  regionUpdated_ = Region()->regionUpdatedDelegate.Add([this](const auto&) { ConfigureForState(); });
  ConfigureForState();
}

void ExploreRegionController::ConfigureForState() {
  const bool isEmpty = Region()->regionState > RiftRegionStateExplored;
  SafeSetActive(unexploredSign_, !isEmpty);
  SafeSetActive(exploredSign_, isEmpty);
}

void ExploreRegionController::SetRegionButtonObject(engine::SceneObject* view) {
  if (!view) return;
  if (auto* button = view->GetInChildren<engine::Button>())
    button->onClick.Add(Bound(this, [this] { onButtonClicked(); }));
}

void ExploreRegionController::SetBillboard(RiftRegionBillboard& billboard) {
  if (billboard_ && billboard_.Get() != &billboard.Object()) billboard_->Destroy();
  billboard_ = &billboard.Object();
}

void ExploreRegionController::onButtonClicked() {
  if (!Region()) return Logger::Warning("Missing region for controller");
  const auto state = Region()->regionState;
  if (state == RiftRegionStateUnexplored || state == RiftRegionStateExplored)
    EventManager::Fire(ShowRegionExploreViewMessage(Region()));
}

// --- rifts unlocked by the story ---

void BasicUnlockableRiftRegionController::Bind(engine::Binding& bind) {
  ExploreRegionController::Bind(bind);
  bind("shroud", shroud_, engine::Need::Optional);
  bind.Value("unlockStory", unlockStory_);
  bind.Value("unlockStoryDiff", unlockStoryDiff_);
}

void BasicUnlockableRiftRegionController::OnCreated() {
  ExploreRegionController::OnCreated();
  Listen<UpdateStoryProgressMessage>([this](const auto&) { CheckUnlockState(); });
  Listen<WorldMapUpdatedMessage>([this](const auto&) { CheckUnlockState(); });
  CheckUnlockState();
}

void BasicUnlockableRiftRegionController::CheckUnlockState() {
  if (!isUnlocked_) {
    const JsonObject& tunables = GameData::Current().gameDefs;
    const auto story = LocalPlayer().Get<WorldMap>().GetStoryRegionForKey(tunables.GetOr(unlockStory_, ""));
    isUnlocked_ = story && story->HasCompleted(tunables.GetOr(unlockStoryDiff_, ""));
  }
  SafeSetActive(shroud_, !isUnlocked_);
  if (currencyFullIndicator) currencyFullIndicator->SetUnlocked(isUnlocked_);
}

void BasicUnlockableRiftRegionController::ShowUnlockMessage(const std::string& title, const std::string& storyTunable) {
  const GameData& data = GameData::Current();
  const Row story = data.storyRegionData.Find(data.gameDefs.GetOr(storyTunable, ""));
  TellPlayer(title, Localized("worldmap_temple_defeat_to_unlock",
                              {story ? Localized(story.GetOr("title", "")) : std::string()}));
}

// --- epic rifts ---

void EpicRegionController::SetRegion(std::shared_ptr<ExploreRegion> region) {
  if (!std::dynamic_pointer_cast<EpicRegion>(region))
    return Logger::Error("assigning non epic region to epic region controller", Logger::LocalAndRemote);
  ExploreRegionController::SetRegion(std::move(region));
  auto& notifications = LocalPlayer().Get<ClientNotificationsManager>();
  for (const auto& notif : notifications.AllNotifsWithTypes({typeid(AddEpicRegionMessage)})) {
    const auto& added = static_cast<const AddEpicRegionMessage&>(*notif).region;
    if (!added)
      Logger::Error("Invalid message given to epic region controller", Logger::LocalAndRemote);
    else if (added->regionID == Region()->regionID)
      OnShowUnlock();
    else
      notifications.AddNotif(notif);
  }
}

void EpicRegionController::OnShowUnlock() { MapUnlockDialog::ShowFor(Object(), Localized("worldmap_epic_appeared")); }

}  // namespace corvane
