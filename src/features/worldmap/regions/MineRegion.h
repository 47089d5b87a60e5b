#pragma once

#include "features/worldmap/regions/ExploreRegion.h"
#include "features/worldmap/regions/RiftNode.h"

namespace corvane {

/// The gem mine. It yields while its expiration task is running.
class MineRegion final : public ExploreRegion {
 public:
  using Record = QxWorldMap_ServerMineRegion;
  /// Throws an error if the node is invalid.
  void UpdateRegion(const Record& record);
  void StartExpirationTask(const QxWorldMap_TimedTask& record);

  const std::shared_ptr<MineNode>& mineNode() const { return mineNode_; }  ///< null if there is none

  std::int32_t GetNodeCount() const override { return mineNode_ ? 1 : 0; }
  std::int32_t CurrencyCostForNodeKey(std::string_view /*nodeKey*/) const override { return 0; }
  void GetOccupiedItemIDs(std::vector<QxGukey>& ids) const override;

 private:
  std::shared_ptr<MineNode> mineNode_;
};

}  // namespace corvane
