#pragma once

#include "features/worldmap/heroevents/HeroEventNodeVis.h"
#include "features/worldmap/heroevents/HeroEventShardSummonCell.h"
#include "features/worldmap/temples/TempleRegionDifficultySelectorCell.h"

namespace corvane {

class HeroViewer;

/// A hero event or hero vault with its hero, requirements and nodes.
class ScrollableHeroEventRegionCell final : public TempleRegionDifficultySelectorCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// `index` is the position in the list.
  void SetRegion(const HeroEventRegion& region, int index);

 private:
  void BindNodes(engine::Binding& bind) override { BindNodesAs<HeroEventNodeVis>(bind); }
  std::string LockedText() const override;
  void SetView() override;
  void RefreshStatus() override;
  BasicNodeVis::Setup SetupOf(std::int32_t floor) const override;
  std::int32_t LastAttempted() const override;
  void ShowShards(const HeroEventRegion& region, int index) const;

  engine::Ref<engine::Button> heroButton;
  engine::Ref<HeroViewer> heroViewer_;
  std::string shownHero_;
  engine::Ref<HeroEventShardSummonCell> shardCell;
};

}  // namespace corvane
