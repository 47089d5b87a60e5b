#include "features/coop/CoopRegionsView.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "engine/ui/Text.h"
#include "features/coop/CoopDifficultySelectDialog.h"
#include "features/coop/CoopGame.h"
#include "features/coop/CoopRegionCell.h"
#include "features/coop/MissionLaunchCoopAsyncScreenController.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "features/worldmap/temples/TempleDifficultySelector.h"
#include "gamedata/GameData.h"
#include "session/GameLaunchData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr const char *withAllies = "TempleCoop2vBoss_new", *withoutAllies = "TempleCoop2vBoss";

}  // namespace

void CoopRegionsView::Open() {
  const auto& regions = LocalPlayer().Get<WorldMap>().GetCoopRegions();
  if (regions.empty() || regions.front()->NodesData().empty()) return;
  Director().PushScreenWithKey(Session::Current().LaunchData().AsyncCoopEnabled ? withAllies : withoutAllies);
}

bool CoopRegionsView::CloseIfOnTop() {
  auto* screen = dynamic_cast<CoopRegionsView*>(Director().CurrentScreen());
  if (screen) Director().Close(*screen);
  return screen != nullptr;
}

void CoopRegionsView::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenController::Bind(bind);
  bind("regionCell", regionCell_);
  bind("difficultySelector", difficultySelector_, Optional);
  bind("floors", floors_, Optional);
  bind("launchSyncButtonText", launchSyncButtonText_, Optional);
  bind("launchAsyncButtonText", launchAsyncButtonText_, Optional);
  bind.Action("OnLaunchAsyncButtonClick", [this] { OnLaunchAsyncButtonClick(); });
}

void CoopRegionsView::OnCreated() {
  const auto refresh = [this](const auto&) { Refresh(); };
  Listen<WorldMapUpdatedMessage>(refresh);
  Listen<RemoveRegionMessage>(refresh);
  Listen<UpdateCoopDungeonRegionProgressMessage>(refresh);
}

void CoopRegionsView::BeginScreen() {
  NullSafeSetTextFromLoc(launchSyncButtonText_, "coop_dungeon_enter_button",
                         {GameData::Current().gameDefs.GetOr("coop_dungeon_energy_cost", std::int64_t{0})});
  NullSafeSetTextFromLoc(launchAsyncButtonText_, "coop_dungeon_launch_async_button");
  Refresh();
}

void CoopRegionsView::Refresh() {
  if (undead_) return;
  const auto& regions = LocalPlayer().Get<WorldMap>().GetCoopRegions();
  region_ = regions.empty() || !CoopRegion::IsActive() ? nullptr : regions.front();
  if (!region_) {
    undead_ = true;
    if (difficultySelector_) difficultySelector_->DisableEntirely();
    return regionCell_->SetView();
  }
  const std::int32_t defeated = region_->GetHighestPlayableNodeIndex(), attempted = region_->GetFloorsAttempted();
  const bool isNews = std::exchange(floorsDefeated_, defeated) != defeated;
  if (std::exchange(floorsAttempted_, attempted) == attempted && !isNews) return;
  regionCell_->SetView();
  for (std::size_t i = 0; i < floors_.size(); ++i) {
    const auto floor = static_cast<std::int32_t>(i);
    SafeSetActive(floors_[i], floor < region_->GetNodeCount());
    floors_[i]->SetUp({.region = region_,
                       .node = region_->GetNodeDataAtIndex(floor),
                       .unlocked = floor <= defeated,
                       .attempted = floor < attempted});
    floors_[i]->SetLevelNumber(floor + 1, true);
  }
  if (difficultySelector_)
    difficultySelector_->Init({.levelsUnlocked = defeated + 1,
                               .levelsAttempted = attempted,
                               .maxLevels = region_->GetNodeCount(),
                               .currentDifficulty = defeated,
                               .OnClick = [this] { OnLaunchSyncButtonClick(); }});
}

// --- launching ---

void CoopNodeVis::OpenMissionScreen(HeroRequirements) {
  Object().GetInParents<CoopRegionsView>()->Enter(setup_.region->GetIndexForKey(setup_.node->nodeKey));
}

bool CoopRegionsView::MayLaunch(bool isUnderRepair, const std::string& repairTexts) {
  if (!LocalPlayer().Get<AccountGuild>().HasGuild()) {
    Director().Close(*this);
    return CoopGame::CheckForGuild();
  }
  Refresh();  // the dungeon may have closed
  if (isUnderRepair)
    BasicDialogPresenter::PresentDefaultBasicCloseDialog(
        {.title = repairTexts + "_title", .message = repairTexts + "_msg"});
  else if (undead_)
    TellPlayer("worldmap_coop_inactive_title", "worldmap_coop_inactive_desc");
  return !isUnderRepair && !undead_ && !CoopGame::CheckForReplay();
}

bool CoopRegionsView::MayEnter() {
  return MayLaunch(Session::Current().LaunchData().SyncCoopMaintenance, "coop_dungeon_sync_maintenance");
}

void CoopRegionsView::Enter(std::int32_t floor) {
  if (MayEnter()) CoopGame::AttemptToCreateCoopGame(region_, floor);
}

void CoopRegionsView::OnLaunchSyncButtonClick() {
  if (difficultySelector_) return Enter(difficultySelector_->currentDifficulty() - 1);
  if (!MayEnter()) return;
  Director().PushDialogWithKey("CoopDifficultySelectDialog", [region = region_](CoopDifficultySelectDialog& dialog) {
    dialog.Init(CoopDifficultySelectDialog::Type::CreateRoom, region->GetNodeCount(),
                region->GetHighestPlayableNodeIndex(),
                [region](std::int32_t floor) { CoopGame::AttemptToCreateCoopGame(region, floor); });
  });
}

void CoopRegionsView::OnLaunchAsyncButtonClick() {
  if (!MayLaunch(Session::Current().LaunchData().AsyncCoopMaintenance, "coop_dungeon_async_maintenance")) return;
  if (LocalPlayer().firstAvailableAirshipID(BusyContext::RiftExploreMission).IsEmpty())
    return CorvaneDialogPresenter::ShowOutOfAirships();
  MissionLaunchCoopAsyncScreenController::Open(region_,
                                               [region = region_](bool success, const CoopLaunchScreenResult& launch) {
                                                 if (success) CoopGame::BeginRaid(region, launch);
                                               });
}

}  // namespace corvane
