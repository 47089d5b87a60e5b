/*
 * Carries out the player's commands on a co-op raid and answers questions about its progress.
 * Stopping and speeding up go through Change, which updates the task from the response, whereas
 * CompleteRaid ends the mission in the region. Cost and rewards follow from comparing the end
 * dates of the runs with the client's time, so they change without a message from the server. The
 * request callbacks share ownership of the task, which keeps it alive until the response.
 */
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "features/coop/CoopGame.h"
#include "features/coop/CoopRaidScreenController.h"
#include "features/coop/QxCoopTask.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "net/ClientTime.h"
#include "protocol/currency.h"
#include "protocol/hero.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/FloatyTextManagerReward.h"

namespace corvane {

using Run = QxCoop_RaidSummary;

void QxCoopTask::OpenRaidDialog(StartAction startAction) {
  ScreenDirector::Director().PushDialogWithKey(
      "CoopRaid", [self = shared_from_this(), startAction](CoopRaidScreenController& dialog) {
        dialog.Initialize(self, startAction);
      });
}

void QxCoopTask::CompleteRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos,
                              std::function<void(bool)> onDone) {
  if (!IsRaid()) return;
  QxCoop_CompleteRaidRequest request;
  request.regionID = record_.regionID;
  request.sellInfos = std::move(sellInfos);
  CoopGame::Ask(request, {}, [self = shared_from_this(), onDone](const auto* response) {
    // Without a response, onDone is not called. Otherwise it is called without a check, so callers
    // have to pass a function here, unlike with Change.
    if (!response) return;
    if (response->success) {
      const std::string points[] = {"conquest_points"};
      if (auto* texts = FloatyTextManagerReward::Instance())
        texts->factoryCurrency(self->GetTotalCurrencyAwardedByRaid(), points);
      if (const auto region = self->Region()) region->EndCoopMission();
    } else {
      Logger::Error("CoopTask got a failed QxCoop_CompleteRaidResponse: " + response->failReasonStr,
                    Logger::LocalAndRemote);
      TellPlayer("refusal_title", response->failReasonStr);
    }
    onDone(response->success);
  });
}

/// Sends a request that changes the raid. The response contains the updated task.
template <class Request>
static void Change(const std::shared_ptr<QxCoopTask>& task, std::function<void(bool done)> onDone) {
  Request request;
  request.regionID = task->record().regionID;
  CoopGame::Ask(request, {}, [task, onDone](const auto* response) {
    // Success without a task counts as a failure, as there would be no new state to adopt. onDone
    // also gets false if no response came.
    const bool isDone = response && response->success && !response->coopTask.isNull;
    if (isDone) {
      task->UpdateTask(response->coopTask);
    } else if (response) {
      Logger::Error("Could not change a co-op raid: " + response->failReasonStr);
      TellPlayer("refusal_title", response->failReasonStr);
    }
    if (onDone) onDone(isDone);
  });
}

void QxCoopTask::StopRaid() { Change<QxCoop_StopRaidRequest>(shared_from_this(), nullptr); }

void QxCoopTask::SpeedUpRaid(std::function<void(bool)> onDone) {
  const auto self = shared_from_this();
  // A function instead of a number, since the price falls as runs end. No value means that nothing
  // is left to speed up.
  const auto price = [self] { return self->IsComplete() ? std::nullopt : std::optional(self->GetSpeedupCost()); };
  const auto buy = [self, onDone] { Change<QxCoop_SpeedUpRaidRequest>(self, onDone); };
  OfferSpeedUp(price, buy, onDone);
}

std::int32_t QxCoopTask::GetSpeedupCost() const {
  const DateTime now = ClientTime::CurrentTime();
  // A run in progress counts as much as one that has not begun. If 2 of 5 runs have ended, 3 are
  // left, which costs 3 * 20 = 60 at the default price.
  const auto left = std::ranges::count_if(GetRaidSegments(), [&](const Run& run) { return run.endDate > now; });
  const JsonObject& defs = GameData::Current().gameDefs;
  const bool isOnSale = AreAnyTimesWithinTimespan(defs.GetOr("speed_up_sale_timespans", std::string()), false);
  const std::int32_t each = defs.GetOr(isOnSale ? "coop_raid_speed_up_cost_on_sale" : "coop_raid_speed_up_cost", 20);
  return WrapMultiply(each, static_cast<std::int32_t>(left));
}

std::vector<QxCurrency_Pair> QxCoopTask::GetTotalCurrencyAwardedByRaid() const {
  const DateTime now = ClientTime::CurrentTime();
  std::vector<QxCurrency_Pair> pairs;
  for (const Run& run : GetRaidSegments()) {
    // Stops at the first run that has not ended, so the runs have to be sorted by end date. Pairs
    // are appended and not added up: two finished runs with the same currency give two pairs.
    if (run.endDate > now) break;
    pairs.insert(pairs.end(), run.rewards.currencyAwarded.begin(), run.rewards.currencyAwarded.end());
  }
  return pairs;
}

QxGukey QxCoopTask::GetAllyID() const { return record_.teams.empty() ? QxGukey() : record_.teams.front().ownerGukey; }

// Heroes for which CharacterOf returns nothing are left out, so the team can be smaller than in
// the record.
std::vector<std::shared_ptr<Character>> QxCoopTask::GetAllyTeam() const {
  std::vector<std::shared_ptr<Character>> heroes;
  if (!record_.teams.empty())
    for (const QxItem_PlatformHeroItem& hero : record_.teams.front().heroes)
      if (auto character = GlobalDataCache::CharacterOf(hero)) heroes.push_back(std::move(character));
  return heroes;
}

}  // namespace corvane
