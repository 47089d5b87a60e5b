#pragma once

#include <memory>
#include <string>
#include <vector>

#include "features/worldmap/heroevents/ScrollableHeroEventRegionCell.h"
#include "features/worldmap/heroevents/events.h"
#include "features/worldmap/temples/TempleRegionsView.h"

namespace corvane {

/// "HeroTemples" and "HeroReuseTemple": the hero events that run, or the hero vaults. It closes with the last of them.
class HeroEventRegionsView final : public BaseTempleRegionsView, public CellsOf<ScrollableHeroEventRegionCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  void BeginScreen() override;

  /// Until the end of the timespan in which it is open; 0 when it has none.
  static double GetSecondsRemainingForHeroEventWithKey(const std::string& heroEventKey);

 private:
  void Refresh() override;
  bool IsFilled() const override { return !scrollView->IsLoading(); }
  BasicRegionCell* FindCell(std::string_view regionKey) const override;
  int NumberOfCellsInTable() override { return static_cast<int>(heroEventRegions_.size()); }
  void ConfigureCellForIndex(ScrollableHeroEventRegionCell& cell, int index) override;
  bool IsVault() const { return ScreenKey() == "HeroReuseTemple"; }
  void ShowExpireTime();

  engine::Ref<ScrollViewContentController> scrollView;
  engine::Ref<engine::Text> expireTimeText;
  std::vector<std::shared_ptr<HeroEventRegion>> heroEventRegions_;
  double sinceTimeShown_ = 1;  // seconds
  bool hadRegions_ = false;
};

}  // namespace corvane
