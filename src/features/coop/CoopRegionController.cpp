#include "features/coop/CoopRegionController.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "features/coop/CoopGame.h"
#include "features/coop/CoopRegionsView.h"
#include "features/coop/QxCoopTask.h"
#include "features/festivals/EventDialog.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "gamedata/Timespans.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {
namespace {

const WorldMap::Regions<CoopRegion>& Regions() { return LocalPlayer().Get<WorldMap>().GetCoopRegions(); }

}  // namespace

void CoopRegionController::Bind(engine::Binding& bind) {
  RiftUnlockController::Bind(bind);
  bind("billBoard", billBoard_, engine::Need::Optional);
}

void CoopRegionController::OnCreated() {
  RiftUnlockController::OnCreated();
  if (billBoard_)
    billBoard_->Init(
        {.target = &Object(), .onClicked = [this] { OnClick(); }, .currencyFullIndicator = currencyFullIndicator});
  ShowState();
  const auto check = [this](const auto&) { CheckUnlockState(false); };
  Listen<WorldMapUpdatedMessage>(check);
  Listen<AddCoopRegionMessage>(check);
  Listen<RemoveRegionMessage>(check);
}

void CoopRegionController::OnEnabled() {
  RiftUnlockController::OnEnabled();
  Run(FollowTheClock());
}

engine::Routine CoopRegionController::FollowTheClock() {
  constexpr double interval = 5;
  while (true) {
    if (CoopRegion::IsActive() != wasActive_) ShowState();
    co_await engine::RealSeconds(interval);
  }
}

bool CoopRegionController::IsOpen() const { return unlocked_ && wasActive_ && !Regions().empty(); }

void CoopRegionController::CheckUnlockState(bool isInit) {
  RiftUnlockController::CheckUnlockState(isInit);
  ShowState();
}

void CoopRegionController::ShowState() {
  wasActive_ = CoopRegion::IsActive();
  SafeSetActive(riftOn, IsOpen());
  SafeSetActive(riftOff, !IsOpen());
  // Raids continue after the dungeon has closed.
  const bool hasTask = std::ranges::any_of(Regions(), [](const auto& region) { return region->coopTask() != nullptr; });
  SafeSetActive(billBoard_, IsOpen() || hasTask);
  if (billBoard_) billBoard_->SetRegion(Regions().empty() ? nullptr : Regions().front());
}

void CoopRegionController::OnClick() {
  if (!CoopGame::CheckForGuild()) return;
  if (CoopGame::CheckForReplay()) return;
  if (IsOpen()) return CoopRegionsView::Open();
  if (CoopRegion::CheckForStoryUnlock(true)) OffClick();
  CheckUnlockState(false);
}

void CoopRegionController::OffClick() const {
  const auto next = CoopRegion::TryGetNextCoopDungeonData();
  if (next && EventDialog::SpawnFromData(
                  next->id, IsTimeWithinTimespan(ClientTime::CurrentTime(), next->GetNextActiveTimespanKey())))
    return;
  TellPlayer("worldmap_coop_inactive_title", "worldmap_coop_inactive_desc");
}

}  // namespace corvane
