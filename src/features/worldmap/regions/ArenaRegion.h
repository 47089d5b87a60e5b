#pragma once

#include "features/worldmap/regions/BaseRiftRegion.h"

namespace corvane {

/// The arena as a region of the map, where heroes can be on a raid.
class ArenaRegion final : public BaseRiftRegion {
 public:
  using Record = QxWorldMap_BaseServerRegion;
  using BaseRiftRegion::UpdateRegion;

  bool isRaiding() const;
  /// Does nothing if there is no raid.
  void ShowRaidDialog() const;
  std::int32_t GetNodeCount() const override { return 0; }
  std::int32_t CurrencyCostForNodeKey(std::string_view /*nodeKey*/) const override { return 1; }

 private:
  std::shared_ptr<QxRaidTask> MakeRaidTask(const QxWorldMap_RaidTask& record) const override;
};

}  // namespace corvane
