#include "features/worldmap/regions/ExploreRegion.h"

#include "account/ClientAccountData.h"
#include "features/raids/QxTask.h"
#include "features/worldmap/regions/NodeData.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "gamedata/Lookups.h"
#include "gamedata/Timespans.h"
#include "protocol/account.h"
#include "session/BuildConfig.h"

namespace corvane {
namespace {

using enum QxWorldMap_ServerRegionState;

void AddParticipants(const std::shared_ptr<QxTimedTask>& task, std::vector<QxGukey>& ids) {
  if (task) ids.insert(ids.end(), task->GetParticipants().begin(), task->GetParticipants().end());
}

}  // namespace

void ExploreRegion::UpdateRegion(const Record& record) {
  BaseRiftRegion::UpdateRegion(record);
  explorationTask_ = QxTimedTask::Of(record.explorationTask);
  SetExpirationTask(record.expirationTask);
  worldMapLocation_ = record.worldMapLocation;
  requestedZone = record.requestedZone;
}

void ExploreRegion::SetExpirationTask(const QxWorldMap_TimedTask& record) { expirationTask_ = QxTimedTask::Of(record); }

void ExploreRegion::SetWorldMapLocation(std::int32_t location) {
  if (worldMapLocation_ != -1) return Logger::Error("Can not move already placed region");
  worldMapLocation_ = location;
}

// --- display ---

std::string ExploreRegion::TypeText(const char* column, const char* ifMissing) const {
  std::string text = Cell(RegionTypeData(), column);
  if (text.empty()) Logger::Error(ifMissing, Logger::LocalAndRemote, {{"regionKey", regionKey}});
  return text;
}

std::string ExploreRegion::WorldViewPrefab() const {
  return TypeText("worldViewPrefab", "region does not have a WorldViewPrefab");
}
std::string ExploreRegion::RegionImage() const { return TypeText("regionImage", "region has no region image"); }
std::string ExploreRegion::RegionAtlas() const {
  return TypeText("regionImageAtlas", "region has no region image atlas");
}

// --- exploration ---

bool ExploreRegion::IsExploring() const { return regionState == RiftRegionStateUnexplored && explorationTask_; }
bool ExploreRegion::CanBeExplored() const { return regionState == RiftRegionStateUnexplored && !explorationTask_; }
bool ExploreRegion::IsReadyToExpire() const { return expirationTask_ && expirationTask_->IsComplete(); }

void ExploreRegion::BeginExploringRegion(std::vector<QxGukey> participants) {
  if (!CanBeExplored()) return;
  UpdateLastUsedTeam(participants);
  explorationTask_ = std::make_shared<QxTimedTask>(ExplorationSecondsTotalForHeroes(), std::move(participants));
  regionUpdatedDelegate.Call(*this);
}

void ExploreRegion::CancelExploringRegion() {
  if (!IsExploring()) return;
  explorationTask_ = nullptr;
  regionUpdatedDelegate.Call(*this);
}

void ExploreRegion::EnterExploredState() {
  regionState = RiftRegionStateExplored;
  regionUpdatedDelegate.Call(*this);
}

void ExploreRegion::ClaimExplorationRewards(std::int32_t level, const QxWorldMap_TimedTask& expiration) {
  explorationTask_ = nullptr;
  regionState = RiftRegionStateExploredRewardsClaimed;
  regionLevel = level;
  if (expirationTask_) SetExpirationTask(expiration);
  regionUpdatedDelegate.Call(*this);
}

std::int64_t ExploreRegion::ExplorationSecondsTotalForHeroes() const {
  if (BuildConfig::GetBoolConfigValue("INSTANT_EXPLORES")) return 0;
  const auto base = static_cast<float>(GetExploreTimeForKey(Cell(RegionTypeData(), "baseExploreTime")));
  const float saved = LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::ExploreTimeDecrease);
  return std::max(0, RoundToInt32(base * (1 - saved)));
}

std::int32_t ExploreRegion::ExplorationSpeedUpHardCurrencyCost() const {
  if (!explorationTask_) return 0;
  const JsonObject& defs = GameData::Current().gameDefs;
  const bool isOnSale = AreAnyTimesWithinTimespan(defs.Get<std::string>("speed_up_sale_timespans"), false);
  const double limit = defs.Get<float>("exploration_speed_up_limit");
  const double factor =
      defs.Get<float>(isOnSale ? "exploration_speed_up_factor_on_sale" : "exploration_speed_up_factor");
  const double minutes = std::trunc(explorationTask_->SecondsRemainingOnTask()) / 60;
  const double price = limit * (1 - limit / (limit + minutes / factor));
  return std::isfinite(price) ? RoundToInt32(price) : 0;  // the table may contain zeros
}

std::int32_t ExploreRegion::ExplorationSpeedUpThresholdSeconds() const {
  return WrapMultiply(RoundToInt32(GameData::Current().gameDefs.Get<float>("explore_free_threshold")), 60);
}

// --- nodes, which the server may send ---

std::int32_t ExploreRegion::CurrencyCostForNodeKey(std::string_view nodeKey) const {
  if (!NodeTypeData::Has(nodeKey)) {
    Logger::Error("CurrencyCostForNodeKey: unable to find node key in node types csv", Logger::LocalAndRemote,
                  {{"node key", std::string(nodeKey)}});
    return 0;
  }
  for (const Row row : GameData::Current().difficultyData)
    if (row.GetOr("level", 0) == regionLevel)
      return TruncateToInt32(static_cast<float>(row.GetOr("energyCost", 0)) *
                             NodeTypeData::Of(nodeKey).CurrencyCostMult);
  return 0;
}

bool ExploreRegion::ShowExtraButtons(std::string_view nodeKey) const {
  return !NodeTypeData::Has(nodeKey) || NodeTypeData::Of(nodeKey).ShowExtraButtons;
}

void ExploreRegion::GetOccupiedItemIDs(std::vector<QxGukey>& ids) const {
  AddParticipants(explorationTask_, ids);
  BaseRiftRegion::GetOccupiedItemIDs(ids);
}

}  // namespace corvane
