#include "features/coop/QxCoopTask.h"

#include "account/ClientAccountData.h"
#include "battleview/replays/ReplayManager.h"
#include "features/coop/CoopBattleCompleteDialog.h"
#include "features/coop/CoopGame.h"
#include "features/coop/CoopRegionsView.h"
#include "features/coop/events.h"
#include "features/raids/RaidStartDialogController.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using enum QxCoop_CoopState;

void QxCoopTask::UpdateTask(const QxCoop_CoopTask& record) {
  // A raid can replace a battle whose result never arrived.
  if (GetCoopState() == PreComputing && record.coopState == RaidPreComputing) ShutDownBattles();
  record_ = record;
  SetParticipants(record.participantIDs);
}

std::shared_ptr<CoopRegion> QxCoopTask::Region() const {
  return LocalPlayer().Get<WorldMap>().GetActiveRegionForID<CoopRegion>(record_.regionID);
}

bool QxCoopTask::IsLeader() const { return record_.leaderID == LocalPlayer().KesplayerGukey(); }

bool QxCoopTask::IsComplete() const {
  const QxCoop_CoopState state = GetCoopState();
  return state == RewardsCollected || state == RaidComplete ||
         (state == Raid && record_.endDate < ClientTime::CurrentTime());
}

bool QxCoopTask::IsRaid() const { return GetCoopState() == Raid || GetCoopState() == RaidComplete; }

bool QxCoopTask::HasResult() const { return GetCoopState() == ReplayCompleted && !record_.replayID.empty(); }

float QxCoopTask::GetRaidProgress() const {
  const double length = (record_.endDate - record_.beginDate).TotalSeconds();
  const double left = (record_.endDate - ClientTime::CurrentTime()).TotalSeconds();
  return IsComplete() || length <= 0 ? 1 : static_cast<float>(std::clamp(1 - left / length, 0.0, 1.0));
}

// --- simulation ---

float QxCoopTask::GetPrecomputeProgress() const {
  switch (GetCoopState()) {
    case PreComputing:
      return GameData::Current().gameDefs.GetOr("coop_dungeon_starting_progress", 0.25f);
    case RaidPreComputing:
      return 0.1f;
    default:
      return 1;
  }
}

void QxCoopTask::ShowLoadingDialog() {
  const JsonObject& defs = GameData::Current().gameDefs;
  const float most = GetCoopState() == PreComputing ? defs.GetOr("coop_dungeon_game_timeout", 10.0f)
                                                    : defs.GetOr("coop_dungeon_raid_timeout", 30.0f);
  const auto progress = [self = shared_from_this(), most](float seconds) -> std::optional<float> {
    const float start = self->GetPrecomputeProgress();
    if (start >= 1 || (seconds >= most && !self->IsReporting())) return std::nullopt;
    return start + std::min(seconds / most, 1.0f) * (1 - start);
  };
  ScreenDirector::Director().PushDialogWithKey(
      "RaidStart", [self = shared_from_this(), progress](RaidStartDialogController& dialog) {
        dialog.Init("label_coop_precalc_loading", progress, [self, waiting = engine::Ref(&dialog)] {
          if (waiting) ScreenDirector::Director().Close(*waiting);
          self->OnLoadingDone();
        });
      });
}

bool QxCoopTask::ShowHowItStands() {
  if (IsRaid()) {
    OpenRaidDialog();
  } else if (HasResult()) {
    DownloadAndSaveReplayIfNecessary();
    ShowResultDialog();
  } else if (GetCoopState() == RaidPreComputing) {
    ShowLoadingDialog();
  } else {
    return false;
  }
  return true;
}

void QxCoopTask::OnLoadingDone() {
  // Must come first, since closing a screen also closes its dialogs.
  const bool comesFromDungeon = CoopRegionsView::CloseIfOnTop();
  if (GetCoopState() == Raid) return OpenRaidDialog();
  if (GetCoopState() == ReplayCompleted) {
    DownloadAndSaveReplayIfNecessary();
    return ShowResultDialog(comesFromDungeon ? &CoopRegionsView::Open : nullptr);
  }
  if (GetCoopState() == RaidPreComputing) {
    ShutDownBattles();
    if (const auto region = Region()) region->CancelPrecomputeRaid();
  }
  TellPlayer("coop_dungeon_timeout_title", "coop_dungeon_timeout_msg");
}

// --- results of battles ---

void QxCoopTask::ShowResultDialog(std::function<void()> onCollected) {
  ScreenDirector::Director().PushDialogWithKey(
      "CoopSyncResultsDialog",
      [self = shared_from_this(), onCollected](CoopBattleCompleteDialog& dialog) { dialog.Show(self, onCollected); });
}

void QxCoopTask::DownloadAndSaveReplayIfNecessary() const {
  auto& replays = Services::Get<ReplayManager>();
  if (!QxGukey::IsGukey(record_.replayID) || replays.HasEntryForUniqueID(QxGukey(record_.replayID))) return;
  replays.DownloadReplay(QxGukey(record_.replayID), [](const std::shared_ptr<ReplayData>& replay) {
    if (replay) Services::Get<ReplayManager>().SaveReplayDataToDisk(*replay);
  });
}

void QxCoopTask::CompleteTask(const QxWorldMap_RaidItemSellInfoRecord& sellInfo) {
  if (GetCoopState() != ReplayCompleted) return;
  QxCoop_EndCoopRequest request;
  request.leaderID = record_.leaderID;
  request.sellInfo = sellInfo;
  CoopGame::Ask(request, {.shield = TapShieldType::None}, [self = shared_from_this()](const auto* response) {
    if (!response) return;
    if (!response->success)
      return Logger::Error("CoopTask got a failed QxCoop_EndCoopResponse: " + response->failReasonStr,
                           Logger::LocalAndRemote);
    if (const auto region = self->Region()) region->EndCoopMission();
  });
}

}  // namespace corvane
