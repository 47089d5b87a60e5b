#include "features/raids/QxTask.h"

#include "account/ClientAccountData.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/GuildConquest.h"
#include "battle/units/Character.h"
#include "battleview/replays/ReplayManager.h"
#include "features/worldmap/nodes/NodeLaunch.h"
#include "features/worldmap/regions/BaseRiftRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "net/CommsManager.h"
#include "protocol/currency.h"
#include "protocol/hero.h"
#include "protocol/reward.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/FloatyTextManagerReward.h"

namespace corvane {
namespace {

using enum QxWorldMap_RaidState;

constexpr const char* noAnswer = "errormessage_serverfailedrespond";

std::shared_ptr<BaseRiftRegion> FindRegion(const QxGukey& id) {
  return LocalPlayer().Get<WorldMap>().GetActiveRegionForID(id);
}

bool IsWon(const QxRaidTask::Segment& segment) { return segment.result == QxMission_MissionResult::Victory; }

bool Teaches(const QxRaidTask::Segment& segment, const QxGukey& heroID) {
  return IsWon(segment) &&
         std::ranges::count(QxRewardDefinitionExtensions::AllXpUpdatedHeroIDs(segment.rewards), heroID) > 0;
}

}  // namespace

void QxRaidTask::UpdateTask(const QxWorldMap_RaidTask& record) {
  record_.raidState = record.raidState;
  record_.stoppedDate = record.stoppedDate;
  record_.nodeKey = record.nodeKey;
  std::copy_n(record.segments.begin(), std::min(record.segments.size(), record_.segments.size()),
              record_.segments.begin());
  currentSegment_ = 0;  // the battles may have another schedule
}

DateTime QxRaidTask::ReferenceTime() const {
  return raidState() == Stopped || raidState() == Ended ? record_.stoppedDate : ClientTime::CurrentTime();
}

DateTime QxRaidTask::CompleteDate() const {
  return GetSegments().empty() ? TimeTools::DEFAULT_TIME : GetSegments().back().endDate;
}

bool QxRaidTask::IsComplete() const {
  if (raidState() == PreComputing) return false;
  return raidState() != Active || ClientTime::CurrentTime() >= CompleteDate();
}

RaidSegmentStatus QxRaidTask::GetRaidSegmentStatus(const Segment& segment) const {
  const DateTime now = ReferenceTime();
  if (segment.endDate <= now) return RaidSegmentStatus::RAIDED;
  return segment.beginDate < now ? RaidSegmentStatus::INPROGRESS : RaidSegmentStatus::UNRAIDED;
}

std::int32_t QxRaidTask::GetCurrentSegment() const {
  const DateTime now = ReferenceTime();
  while (currentSegment_ < GetSegments().size() && GetSegments()[currentSegment_].endDate <= now) ++currentSegment_;
  return static_cast<std::int32_t>(currentSegment_);
}

bool QxRaidTask::HasRewards() const {
  if (raidState() == PreComputing) return false;
  const DateTime now = ReferenceTime();
  return std::ranges::any_of(GetSegments(),
                             [&](const Segment& segment) { return IsWon(segment) && segment.endDate < now; });
}

float QxRaidTask::GetRaidProgress() const {
  if (GetSegments().empty()) return 0;
  const double total = (CompleteDate() - GetSegments().front().beginDate).TotalSeconds();
  const double left = (CompleteDate() - ClientTime::CurrentTime()).TotalSeconds();
  return total <= 0 ? (left <= 0 ? 1.0f : 0.0f) : static_cast<float>(1 - std::clamp(left / total, 0.0, 1.0));
}

std::int32_t QxRaidTask::GetSpeedUpCost() const {
  const JsonObject& defs = GameData::Current().gameDefs;
  const bool isOnSale = AreAnyTimesWithinTimespan(defs.GetOr("speed_up_sale_timespans", std::string()), false);
  const std::int32_t each =
      defs.GetOr(isOnSale ? "mission_raid_speed_up_cost_on_sale" : "mission_raid_speed_up_cost", 5);
  return WrapMultiply(each, static_cast<std::int32_t>(GetSegments().size()) - GetCurrentSegment());
}

// --- rewards so far ---

std::span<const QxRaidTask::Segment> QxRaidTask::EndedSegments() const {
  const DateTime now = ReferenceTime();
  const auto end = std::ranges::find_if(GetSegments(), [&](const Segment& segment) { return segment.endDate > now; });
  return {GetSegments().begin(), end};
}

std::int64_t QxRaidTask::TotalHeroXpAquired(const QxGukey& heroID) const {
  std::int64_t sum = 0;
  for (const Segment& segment : EndedSegments())
    if (Teaches(segment, heroID)) sum = SaturatingAdd(sum, std::int64_t{segment.rewards.heroXPReward});
  return sum;
}

std::vector<QxReward_RewardDefinition> QxRaidTask::TotalRewardsAquiredThusFar(const QxGukey& heroID) const {
  std::vector<QxReward_RewardDefinition> rewards;
  for (const Segment& segment : EndedSegments())
    if (Teaches(segment, heroID)) rewards.push_back(segment.rewards);
  return rewards;
}

std::vector<QxCurrency_Pair> QxRaidTask::GetTotalCurrencyAwardedByRaid() const {
  std::vector<QxCurrency_Pair> pairs;
  for (const Segment& segment : EndedSegments())
    pairs.insert(pairs.end(), segment.rewards.currencyAwarded.begin(), segment.rewards.currencyAwarded.end());
  return pairs;
}

// --- actions of the player ---

void QxRaidTask::StopRaid(TapShieldType shield, std::function<void()> onStopped) {
  if (IsComplete()) return;
  QxWorldMap_StopRaidRegionRequest request;
  request.regionID = regionID();
  const auto take = [self = shared_from_this(), shield, onStopped = std::move(onStopped)](
                        ResponseResult result, const QxWorldMap_StopRaidRegionResponse* response) {
    if (!response) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(noAnswer);
    if (!response->success) {
      Logger::Error("The server refused to stop a raid: " + response->failReasonStr);
      // Another device may have stopped it.
      LocalPlayer().Get<WorldMap>().RefreshWorldmapSilently();
      // Without a shield, the player did not ask for it.
      if (shield == TapShieldType::Show) TellFailure(result, response);
      return;
    }
    self->DeleteReplaysOfWhatWasLeft();
    if (const auto region = FindRegion(self->regionID())) region->StopRaid();
    self->UpdateTask(response->raidTask);
    if (!self->HasRewards()) self->EndRaid();
    self->ShutDownBattles();
    if (onStopped) onStopped();
  };
  CommsManager::Instance().Request(request, {.shield = shield}, take);
}

void QxRaidTask::DeleteReplaysOfWhatWasLeft() const {
  auto* replays = Services::Find<ReplayManager>();
  const DateTime now = ClientTime::CurrentTime();
  for (const Segment& segment : GetSegments())
    if (replays && !segment.ticket.IsEmpty() && segment.endDate > now) replays->DeleteEntry(segment.ticket);
}

void QxRaidTask::SpeedUpRaid(std::function<void(bool)> onDone) {
  const auto price = [self = shared_from_this()] {
    const auto region = FindRegion(self->regionID());
    const bool wasCollected = region && region->raidTask() != self;  // on another device
    return self->IsComplete() || wasCollected ? std::nullopt : std::optional(self->GetSpeedUpCost());
  };
  const auto buy = [self = shared_from_this(), onDone] {
    QxWorldMap_RaidSpeedUpRequest request;
    request.regionID = self->regionID();
    CommsManager::Instance().Request(request, {}, [self, onDone](ResponseResult, const auto* response) {
      if (!response)
        CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("worldmap_speedup_error");
      else if (response->success)
        self->UpdateTask(response->raidTask);
      else if (!self->IsComplete())  // otherwise the heroes came back by themselves
        TellPlayer("worldmap_speedup_error", response->failReasonStr);
      if (onDone) onDone(response && response->success);
    });
  };
  OfferSpeedUp(price, buy, onDone);
}

void QxRaidTask::EndRaid(std::vector<QxWorldMap_RaidItemSellInfoRecord> sellInfos) {
  if (!IsComplete()) return;
  NodeLaunch::Room wanted{0, 0, 0, 0};
  for (std::size_t i = 0; i < GetSegments().size(); ++i) {
    const Segment& segment = GetSegments()[i];
    const bool isSold = std::ranges::count(sellInfos, static_cast<std::int32_t>(i),
                                           &QxWorldMap_RaidItemSellInfoRecord::segmentIndex) > 0;
    if (!IsWon(segment) || isSold || segment.endDate > record_.stoppedDate) continue;
    wanted.equipment += static_cast<std::int32_t>(segment.rewards.equipmentRewards.size());
    wanted.jewels += static_cast<std::int32_t>(segment.rewards.jewelRewards.size());
    for (const QxItem_HeroItem& hero : segment.rewards.heroRewards)
      ++(Character::fromInventoryItem(hero)->IsSpiritHero() ? wanted.spiritHeroes : wanted.mortalHeroes);
  }
  if (!NodeLaunch::CheckAndBuyInventoryCapacity(wanted)) return;

  QxWorldMap_RaidRegionEndConfirmedRequest request;
  request.regionID = regionID();
  request.sellInfos = std::move(sellInfos);
  // Hold the shield from the tap on, so that a second tap cannot collect again.
  const ShieldHold waiting = ScreenDirector::Director().RequestWaitingShield();
  BattleHost::Current().LoadGuildConquest(
      TapShieldType::None, [self = shared_from_this(), request, waiting](const GuildConquest& before) {
        const RequestOptions options{.shield = TapShieldType::None, .timeout = 20};
        CommsManager::Instance().Request(
            request, options, [self, before, waiting](ResponseResult result, const auto* response) {
              if (!response) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(noAnswer);
              if (!response->success) {
                Logger::Error("The server refused to end a raid: " + response->failReasonStr);
                return TellFailure(result, response);
              }
              if (const auto region = FindRegion(self->regionID())) region->EndRaid();
              self->endRaidDelegate.Call(*self);
              self->ShutDownBattles();
              const auto awarded = self->GetTotalCurrencyAwardedByRaid();
              before.TellThresholds(awarded);
              const std::string points[] = {"conquest_points"};
              if (auto* texts = FloatyTextManagerReward::Instance()) texts->factoryCurrency(awarded, points);
            });
      });
}

}  // namespace corvane
