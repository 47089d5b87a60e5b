/*
 * Copies server records into nodes and works out what a mine has yielded. The calculation runs
 * from GetLastTimeOwnedDate, the end of the time that counts, through SecondsSinceLastCollection
 * to the number of yields and the time until the next one. It also needs activeTime, which no
 * record of the node fills, so the region must set it. Dates up to javaStartDate stand for no
 * date.
 */
#include "features/worldmap/regions/RiftNode.h"

#include "features/raids/QxTask.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"

namespace corvane {
namespace {

using enum QxWorldMap_ServerMineNodeState;

/// Returns an empty row if the level does not exist.
Row LevelRow(const Table& table, std::int32_t level) {
  // The sign is tested before the cast, since a negative level would turn into a huge index.
  return level >= 0 && static_cast<std::size_t>(level) < table.Size() ? table[static_cast<std::size_t>(level)] : Row();
}

void Append(const std::vector<QxGukey>& more, std::vector<QxGukey>& ids) {
  ids.insert(ids.end(), more.begin(), more.end());
}

}  // namespace

void RiftNode::FromNetMessage(const Record& record) {
  nodeKey = record.nodeKey;
  nodeLevel = record.nodeLevel;
  nodeID = record.nodeID;
  ownerRegionID = record.ownerRegionID;
  regionMapLocation_ = record.regionMapLocation;
  nodeState = record.nodeState;
  nodeTask = QxBattleTask::Of(record.nodeTask);
  missionFileName = record.missionFileName;
}

void RiftNode::SetRegionMapLocation(std::int32_t location) {
  // This only guards the setter. FromNetMessage writes the place directly and can therefore move a
  // node.
  if (regionMapLocation_ != -1) return Logger::Error("Can not move already placed node");
  regionMapLocation_ = location;
}

std::int32_t RiftNode::TargetPowerScore() const {
  const Row row = LevelRow(GameData::Current().nodeLevelsData, nodeLevel);
  return row ? row.GetOr("targetPowerScore", 0) : 0;
}

void RiftNode::GetOccupiedItemIDs(std::vector<QxGukey>& ids) const {
  if (nodeTask) Append(nodeTask->GetParticipants(), ids);
}

bool RiftNode::HasOccupiedItems() const { return nodeTask && !nodeTask->GetParticipants().empty(); }

bool RiftNode::IsItemOccupied(const QxGukey& id) const {
  std::vector<QxGukey> ids;
  // The call is virtual, so the defenders of a mine count as well.
  GetOccupiedItemIDs(ids);
  return std::ranges::count(ids, id) > 0;
}

// --- mine ---

void MineNode::FromNetMessage(const Record& record) {
  RiftNode::FromNetMessage(record);
  UpdateHolder(record);
}

void MineNode::UpdateHolder(const Record& record) {
  // The raid task and the collection date are replaced too, so yields are counted from the
  // record's date afterwards.
  mineState = record.mineState;
  defenderIDs = record.defenders;
  raidedTask = QxTimedTask::Of(record.raidedTask);
  captureTime_ = record.captureTime;
  lastCollectionTime_ = record.lastCollectionTime;
}

Row MineNode::MineData() const { return LevelRow(GameData::Current().minesData, nodeLevel); }

std::int32_t MineNode::YieldTime() const {
  const Row row = MineData();
  // The table holds minutes: 10, which is also the default, gives 600 seconds.
  return WrapMultiply(row ? row.GetOr("yieldTime", 10) : 10, 60);
}

DateTime MineNode::GetLastTimeOwnedDate() const {
  constexpr DateTime never = TimeTools::javaStartDate;
  // A lost mine yielded until its capture. An owned one yields until now, but not past the end of
  // activeTime.
  if (mineState == MineNodeStateOwnedByEnemy) return captureTime_;
  if (mineState != MineNodeStateOwnedByPlayer || !activeTime) return never;
  const DateTime now = ClientTime::CurrentTime();
  return now < activeTime->StartDate() ? never : std::min(now, activeTime->CompleteDate());
}

std::int64_t MineNode::SecondsSinceLastCollection() const {
  const auto isNoDate = [](DateTime date) { return date <= TimeTools::javaStartDate; };
  // Nothing counts if the active time began after the last collection.
  if (isNoDate(lastCollectionTime_) || !activeTime || activeTime->StartDate() > lastCollectionTime_) return 0;
  const DateTime owned = GetLastTimeOwnedDate();
  return isNoDate(owned) ? 0
                         : std::max<std::int64_t>(0, (owned - lastCollectionTime_).ticks / TimeSpan::TicksPerSecond);
}

std::int64_t MineNode::NumberOfYields() const {
  const std::int32_t each = YieldTime();
  // Unfinished yields are dropped: 1500 seconds at 600 each give 2.
  return each > 0 ? SecondsSinceLastCollection() / each : 0;
}

std::string MineNode::NextYieldTimeString() const {
  if (mineState != MineNodeStateOwnedByPlayer) return "";
  const std::int32_t each = YieldTime();
  // After 1500 seconds at 600 each, 1500 % 600 = 300 have passed and 300 remain. Exactly at a
  // yield the full 600 are shown, not 0.
  return TimeTools::GetPrettyStringForSeconds(each > 0 ? static_cast<double>(each - SecondsSinceLastCollection() % each)
                                                       : 0);
}

std::int32_t MineNode::TargetPowerScore() const {
  const Row row = MineData();
  return row ? row.GetOr("mineCapturingTargetPowerScore", 0) : 0;
}

void MineNode::GetOccupiedItemIDs(std::vector<QxGukey>& ids) const {
  Append(defenderIDs, ids);
  RiftNode::GetOccupiedItemIDs(ids);
}

float MineNode::DefenseRatingForPowerScore(float teamRating, float targetRating) {
  const float wanted = targetRating * GameData::Current().gameDefs.Get<float>("mine_capturing_ceiling");
  // With a target of 1000 and a ceiling of 2, a team of 500 gets 0.25. A wanted score of 0 counts
  // as fully defended and avoids the division.
  return wanted > 0 ? std::clamp(teamRating / wanted, 0.0f, 1.0f) : 1;
}

}  // namespace corvane
