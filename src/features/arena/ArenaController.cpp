#include "features/arena/ArenaController.h"

#include "account/ClientAccountData.h"
#include "features/worldmap/board/RiftRegionBillboard.h"
#include "features/worldmap/board/events.h"
#include "features/worldmap/regions/ArenaRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"

namespace corvane {

static const std::shared_ptr<ArenaRegion>& Arena() { return LocalPlayer().Get<WorldMap>().GetArenaRegion(); }

void ArenaController::Bind(engine::Binding& bind) {
  RiftUnlockController::Bind(bind);
  bind("billBoard", billBoard_, engine::Need::Optional);
}

void ArenaController::OnCreated() {
  RiftUnlockController::OnCreated();
  if (!billBoard_) return;
  billBoard_->Init({.region = Arena(),
                    .target = &Object(),
                    .onClicked = [this] { OnClick(); },
                    .indicatorLocation = indicatorLocation,
                    .currencyFullIndicator = currencyFullIndicator});
  const auto follow = [this](const auto&) { billBoard_->SetRegion(Arena()); };
  Listen<WorldMapUpdatedMessage>(follow);
  Listen<RefreshBoardMessage>(follow);
}

void ArenaController::OnClick() {
  if (IsUnlocked() && Arena() && Arena()->isRaiding() && Arena()->raidTask()) return Arena()->ShowRaidDialog();
  RiftUnlockController::OnClick();
}

}  // namespace corvane
