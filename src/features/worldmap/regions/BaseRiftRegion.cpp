#include "features/worldmap/regions/BaseRiftRegion.h"

#include "account/ClientAccountData.h"
#include "account/ConditionsChecker.h"
#include "features/raids/QxTask.h"
#include "features/raids/events.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"

namespace corvane {

BaseRiftRegion::~BaseRiftRegion() = default;

void BaseRiftRegion::UpdateRegion(const QxWorldMap_BaseServerRegion& record) {
  if (!regionID.IsEmpty() && regionID != record.regionID)
    Logger::Warning("Updating existing region with different region ID");
  regionKey = record.regionKey;
  lastUsedTeam_ = record.lastUsedTeam;
  regionLevel = record.regionLevel;
  regionID = record.regionID;
  regionState = record.regionState;
  UpdateRaidTask(record.raidTask);
}

// --- tables ---

Row BaseRiftRegion::RegionTypeData() const { return GameData::Current().regionTypesData[regionKey]; }

std::string BaseRiftRegion::RegionTitle() const { return Localized(Cell(RegionTypeData(), "title")); }

HeroRequirements BaseRiftRegion::GetHeroRequirements() const {
  return HeroRequirements(Cell(RegionTypeData(), "requiredHeroes"));
}

// --- heroes ---

std::vector<QxGukey> BaseRiftRegion::lastUsedTeam() const {
  const auto condition = GameData::Current().gameDefs.GetOr("show_last_team_used_available_condition", std::string());
  if (!ConditionsChecker::HasMetAllConditions(condition)) return {};
  return lastUsedTeam_.empty() ? LocalPlayer().lastTeamUsed : lastUsedTeam_;
}

void BaseRiftRegion::GetOccupiedItemIDs(std::vector<QxGukey>& ids) const {
  if (!raidTask_) return;
  const auto& raiding = raidTask_->GetParticipants();
  ids.insert(ids.end(), raiding.begin(), raiding.end());
}

bool BaseRiftRegion::HasOccupiedItems() const {
  std::vector<QxGukey> ids;
  GetOccupiedItemIDs(ids);
  return !ids.empty();
}

bool BaseRiftRegion::IsItemOccupied(const QxGukey& id) const {
  std::vector<QxGukey> ids;
  GetOccupiedItemIDs(ids);
  return std::ranges::count(ids, id) > 0;
}

// --- raid ---

std::shared_ptr<QxRaidTask> BaseRiftRegion::MakeRaidTask(const QxWorldMap_RaidTask& record) const {
  return std::make_shared<QxRaidTask>(record);
}

void BaseRiftRegion::UpdateRaidTask(const QxWorldMap_RaidTask& record) {
  if (!record.isNull && raidTask_ && raidTask_->qxRaidTask().beginDate == record.beginDate)
    return raidTask_->UpdateTask(record);
  // The previous raid was collected, maybe on another device.
  const auto ended = std::exchange(raidTask_, record.isNull ? nullptr : MakeRaidTask(record));
  if (ended) ended->endRaidDelegate.Call(*ended);
}

void BaseRiftRegion::StartTasks() const {
  if (const auto task = raidTask_) task->Start();
}

void BaseRiftRegion::BeginRaid(const QxWorldMap_RaidTask& record) {
  // An update of the map may have delivered this raid before the response.
  if (raidTask_ && raidTask_->qxRaidTask().beginDate == record.beginDate) {
    raidTask_->UpdateTask(record);
  } else {
    if (raidTask_) Logger::Warning("Begin raid task: previous raid task exists", Logger::LocalAndRemote);
    raidTask_ = MakeRaidTask(record);
  }
  regionState = QxWorldMap_ServerRegionState::RiftRegionRaiding;
  raidTask_->Start();
  EventManager::Fire(RaidBeganMessage(shared_from_this()));
  regionUpdatedDelegate.Call(*this);
}

void BaseRiftRegion::StopRaid() {
  if (!raidTask_) return Logger::Warning("StopRaid: missing raid task", Logger::LocalAndRemote);
  regionUpdatedDelegate.Call(*this);
}

void BaseRiftRegion::EndRaid() {
  if (!raidTask_) return Logger::Warning("EndRaid: missing raid task", Logger::LocalAndRemote);
  regionState = QxWorldMap_ServerRegionState::RiftRegionStateExploredRewardsClaimed;
  raidTask_ = nullptr;
  regionUpdatedDelegate.Call(*this);
  EventManager::Fire(RaidEnded());
}

}  // namespace corvane
