#pragma once

#include <memory>
#include <string>
#include <vector>

#include "features/worldmap/heroevents/ScrollableHeroEventRegionCell.h"
#include "features/worldmap/heroevents/events.h"
#include "features/worldmap/temples/TempleRegionsView.h"

namespace corvane {

/// "HeroTemples" and "HeroReuseTemple": the current hero events or hero vaults. Closes after the last one has ended.
class HeroEventRegionsView final : public BaseTempleRegionsView, public CellsOf<ScrollableHeroEventRegionCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  void BeginScreen() override;

  /// Returns the remaining time of its timespan, or 0 if it has none.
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
  double sinceTimeShown_ = 1;  // in seconds
  bool hadRegions_ = false;
};

}  // namespace corvane
