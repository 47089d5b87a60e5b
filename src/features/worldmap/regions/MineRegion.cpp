/*
 * Applies server records to the mine's region and its single node. The node comes as JSON text
 * inside the region's record and is parsed before anything changes, so an invalid one throws while
 * the region is still as it was. The expiration task is then shared with the node, which
 * calculates its yield from it.
 */
#include "features/worldmap/regions/MineRegion.h"

#include "features/raids/QxTask.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "protocol/MessageJson.h"

namespace corvane {
namespace {

/// Returns the first node, which is the mine, or null.
std::unique_ptr<QxWorldMap_ServerMineNode> ReadNode(const std::string& nodesJson) {
  if (nodesJson.empty()) return nullptr;
  const JsonObject json = JsonObject::Parse(nodesJson);
  const JsonValue* nodes = json.Find("nodes");
  const JsonArray* list = nodes ? nodes->AsArray() : nullptr;
  if (!list || list->Size() == 0) return nullptr;
  const JsonObject* node = list->At(0).AsObject();
  if (!node) throw FormatError("The mine's node is not an object.");
  JsonObject present = *node;
  // A task that is explicitly null is removed, so that ReadRecord treats it like an absent one.
  for (const char* task : {"nodeTask", "raidedTask"})
    if (const JsonValue* value = present.Find(task); value && value->IsNull()) present.Remove(task);
  present.At("mineState");  // without these two members the owner would be unknown
  present.At("captureTime");
  auto record = std::make_unique<QxWorldMap_ServerMineNode>();
  ReadRecord(*record, present);
  return record;
}

}  // namespace

void MineRegion::UpdateRegion(const Record& record) {
  const auto node = ReadNode(record.nodesJsonData);
  ExploreRegion::UpdateRegion(record);
  // An existing node is updated in place, so pointers from mineNode() stay current. A record
  // without a node keeps the old one.
  if (node && mineNode_)
    mineNode_->FromNetMessage(*node);
  else if (node)
    mineNode_ = RiftNode::Make<MineNode>(*node);
  if (mineNode_) mineNode_->activeTime = expirationTask();
}

void MineRegion::StartExpirationTask(const QxWorldMap_TimedTask& record) {
  // A running task is kept, because replacing it would change the time for which the mine yields.
  if (expirationTask()) return Logger::Error("StartExpirationTask: expiration task already exists");
  SetExpirationTask(record);
  if (mineNode_) mineNode_->activeTime = expirationTask();
}

void MineRegion::GetOccupiedItemIDs(std::vector<QxGukey>& ids) const {
  ExploreRegion::GetOccupiedItemIDs(ids);
  if (mineNode_) mineNode_->GetOccupiedItemIDs(ids);
}

}  // namespace corvane
