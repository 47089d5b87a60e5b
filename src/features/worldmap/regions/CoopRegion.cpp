#include "features/worldmap/regions/CoopRegion.h"

#include "account/ClientAccountData.h"
#include "features/coop/QxCoopTask.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "net/CommsManager.h"
#include "session/GameLaunchData.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {
namespace {

/// Returns the first dungeon in the table for which this timespan is known.
std::optional<CoopRegion::CoopDungeonData> FirstWith(std::string (CoopRegion::CoopDungeonData::*timespan)() const) {
  for (const Row row : GameData::Current().coopDungeonData) {
    CoopRegion::CoopDungeonData data{std::string(row.Key()), {}, row};
    const std::string timespans = row.GetOr("timespans", "");
    for (const std::string_view key : Split(timespans, ',')) data.timespanKeys.emplace_back(key);
    if (!(data.*timespan)().empty()) return data;
  }
  return std::nullopt;
}

}  // namespace

void CoopRegion::UpdateRegion(const Record& record) {
  DailyRegion::UpdateRegion(record);
  RefreshFloorsAttemptedDefeated(record.floorsAttempted, record.floorsDefeated);
  UpdateCoopTask(record.coopTask);
}

void CoopRegion::RefreshFloorsAttemptedDefeated(std::int32_t attempted, std::int32_t defeated) {
  floorsAttempted_ = attempted;
  floorsDefeated_ = defeated;
}

// --- battles and raids ---

using enum QxWorldMap_ServerRegionState;

void CoopRegion::UpdateCoopTask(const QxCoop_CoopTask& record) {
  if (record.isNull)
    coopTask_ = nullptr;
  else if (coopTask_)
    coopTask_->UpdateTask(record);
  else
    coopTask_ = std::make_shared<QxCoopTask>(record);
  regionUpdatedDelegate.Call(*this);
}

void CoopRegion::StartTasks() const {
  BaseRiftRegion::StartTasks();
  if (const auto task = coopTask_) task->Start();
}

void CoopRegion::Enter(QxWorldMap_ServerRegionState state) {
  regionState = state;
  regionUpdatedDelegate.Call(*this);
}

void CoopRegion::BeginCoopRaid() { Enter(RiftRegionRaiding); }

void CoopRegion::BeginCoopMission(const QxCoop_CoopTask& record) {
  if (std::exchange(coopTask_, nullptr))
    Logger::Warning("Begin raid task: previous raid task exists", Logger::LocalAndRemote);
  UpdateCoopTask(record);
  Enter(RiftRegionRaiding);
  StartTasks();
}

void CoopRegion::EndCoopMission() {
  if (!coopTask_) return Logger::Warning("EndCoopMission: missing coop task", Logger::LocalAndRemote);
  coopTask_ = nullptr;
  CommsManager::Instance().SendServerMessage(QxMultiplayer_LeaveCurrentMultiplayerSessionRequest());
  Enter(RiftRegionStateExploredRewardsClaimed);
}

void CoopRegion::CancelPrecomputeRaid() {
  coopTask_ = nullptr;
  QxCoop_PreComputeRaidCompleteRequest nothing;
  nothing.regionID = regionID;
  CommsManager::Instance().SendServerMessage(std::move(nothing));
  Enter(RiftRegionStateExploredRewardsClaimed);
}

void CoopRegion::GetOccupiedItemIDs(std::vector<QxGukey>& ids) const {
  DailyRegion::GetOccupiedItemIDs(ids);
  if (!coopTask_) return;
  const auto& heroes = coopTask_->GetParticipants();
  ids.insert(ids.end(), heroes.begin(), heroes.end());
  if (const QxGukey& airship = coopTask_->record().airshipID; !airship.IsEmpty()) ids.push_back(airship);
}

// --- current dungeon ---

std::int32_t CoopRegion::CurrencyCostForNodeKey(std::string_view) const {
  return GameData::Current().gameDefs.GetOr("coop_dungeon_energy_cost", 2);
}

std::string CoopRegion::CoopDungeonData::GetCurrentTimespanKey() const {
  if (Session::Current().LaunchData().DebugCoopAlwaysOn) return "forever_timespan";
  const DateTime now = ClientTime::CurrentTime();
  const auto key = std::ranges::find_if(timespanKeys, [&](const auto& id) { return IsTimeWithinTimespan(now, id); });
  return key == timespanKeys.end() ? std::string() : *key;
}

std::string CoopRegion::CoopDungeonData::GetNextActiveTimespanKey() const {
  const DateTime now = ClientTime::CurrentTime();
  const auto key =
      std::ranges::find_if(timespanKeys, [&](const auto& id) { return GetNextTimespanStart(now, id) != Never; });
  return key == timespanKeys.end() ? std::string() : *key;
}

std::optional<CoopRegion::CoopDungeonData> CoopRegion::TryGetCurrentCoopDungeonData() {
  return FirstWith(&CoopDungeonData::GetCurrentTimespanKey);
}

std::optional<CoopRegion::CoopDungeonData> CoopRegion::TryGetNextCoopDungeonData() {
  return FirstWith(&CoopDungeonData::GetNextActiveTimespanKey);
}

bool CoopRegion::CheckForStoryUnlock(bool showDialog) {
  const JsonObject& defs = GameData::Current().gameDefs;
  const auto region =
      LocalPlayer().Get<WorldMap>().GetStoryRegionForKey(defs.Get<std::string>("coop_dungeon_unlockedStoryKey"));
  const bool isOpen = region && region->HasCompleted(defs.Get<std::string>("coop_dungeon_unlockedStoryDiff"));
  if (!isOpen && showDialog) TellPlayer("worldmap_coop_locked_title", "worldmap_coop_locked_desc");
  return isOpen;
}

}  // namespace corvane
