#include "features/worldmap/rifts/RiftSummonScreenDialogController.h"

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/worldmap/board/SpawnedRegion.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "features/worldmap/board/WorldPlane.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Lookups.h"
#include "net/CommsManager.h"
#include "protocol/worldmap.h"
#include "ui/CameraService.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/KeptBoard.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void RiftSummonCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("RiftScrollTitleText", RiftScrollTitleText_);
  bind("RiftScrollDetailText", RiftScrollDetailText_);
  bind("RiftScrollExploreTimeText", RiftScrollExploreTimeText_, engine::Need::Optional);
  bind("RiftScrollCurrencyIcon", RiftScrollCurrencyIcon_, engine::Need::Optional);
}

void RiftSummonCell::Show(const std::string& scrollKey) {
  const GameData& data = GameData::Current();
  const CurrencyData* currency = data.currencyData.Find(scrollKey);
  NullSafeSetText(RiftScrollTitleText_, currency ? Localized(currency->TitleSingularKey) : "");
  NullSafeSetTextFromLoc(RiftScrollDetailText_, "riftsummon_you_own", {LocalPlayer().currency.getCurrency(scrollKey)});
  if (currency) SafeSetSpriteAsync(RiftScrollCurrencyIcon_, "atlas-items", currency->Icon);

  // Scroll and region have the same name.
  const Row region = data.regionTypesData.Find(scrollKey);
  const std::int64_t seconds = region ? GetExploreTimeForKey(region.GetOr("baseExploreTime", "explored")) : 0;
  const bool takesTime = seconds > 59;
  SafeSetActive(RiftScrollExploreTimeText_, takesTime);
  if (takesTime)
    NullSafeSetTextFromLoc(RiftScrollExploreTimeText_, "riftsummon_explore_time",
                           {TimeTools::GetPrettyStringForSeconds(static_cast<double>(seconds / 60 * 60))});
}

void RiftSummonScreenDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.List("scrollView", scrollView_).Cells<RiftSummonCell>(this);
}

void RiftSummonScreenDialogController::OnCreated() {
  ScreenDialogController::OnCreated();
  // A scroll may have been used although the answer was lost.
  Listen<AccountCurrencyData::Updated>([this](const auto&) { ShowScrolls(); });
}

void RiftSummonScreenDialogController::BeginScreen() {
  ScreenDialogController::BeginScreen();
  ShowItems(*scrollView_, OrderedRiftScrolls());
  if (const auto* board = WorldMapBoard::Kept().Get<WorldMapBoard>()) freeLocations_ = board->CountFreeLocations();
}

void RiftSummonScreenDialogController::ShowScrolls() {
  RefreshItems(*scrollView_, OrderedRiftScrolls());
  if (Items().empty() && !isSummoning_) Director().Close(*this);
}

std::vector<std::string> RiftSummonScreenDialogController::OrderedRiftScrolls() {
  std::vector<std::string> scrolls;
  const GameData& data = GameData::Current();
  for (const Row region : data.regionTypesData)
    if (data.currencyData.Find(region.Key()) && LocalPlayer().currency.getCurrency(region.Key()) > 0)
      scrolls.emplace_back(region.Key());
  return scrolls;
}

namespace {

/// Moves the camera to the island, which gets its place when the map is visible again. Epic rifts do this themselves.
engine::Routine FlyTo(QxGukey regionID) {
  constexpr int most = 600;
  for (int i = 0; i < most; ++i) {
    co_await engine::RealSeconds(0.1);
    const auto* board = WorldMapBoard::Kept().Get<WorldMapBoard>();
    const SpawnedRegion* rift = board ? board->ExploreControllerForID(regionID) : nullptr;
    if (!rift) continue;
    EventManager::Fire(CameraMoveToMessage(WorldPlane::PositionOf(rift->Object()), 0.5f));
    co_return;
  }
}

}  // namespace

void RiftSummonScreenDialogController::Selected(const std::string& scrollKey) {
  if (freeLocations_ < 1) return TellPlayer("riftsummon_failed", "riftsummon_too_many_rifts");
  QxWorldMap_SpendRiftScrollRequest request;
  request.riftScrollCurrencyKey = scrollKey;
  const auto show = [this](ResponseResult, const QxWorldMap_SpendRiftScrollResponse* response) {
    isSummoning_ = false;
    ShowScrolls();
    if (!response) {
      LocalPlayer().Get<WorldMap>().RefreshWorldmapSilently();
      return TellPlayer("connection_lost_title", "riftsummon_unclear");
    }
    if (!response->success) return TellPlayer("riftsummon_failed", response->failReasonStr);
    const QxWorldMap_AddRegionMessage& added = response->addedRegionMessage;
    CommsManager::Instance().ReceiveForwardedServerMessage(added);
    if (added.type != QxWorldMap_RiftRegionType::EpicRegion) engine::Run(FlyTo(added.region.regionID));
    --freeLocations_;
    TellPlayer("riftsummon_success_title", "riftsummon_success_message");
  };
  isSummoning_ = true;
  CommsManager::Instance().Request(request, {}, Bound(this, show));
}

}  // namespace corvane
