#pragma once

#include "features/worldmap/temples/TempleRegionCell.h"

namespace engine {
class ScrollView;
}

namespace corvane {

/// A region with its floors in a scrolling row. The player selects a floor, which moves to the centre, and plays it.
class TempleRegionDifficultySelectorCell : public TempleRegionCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  /// Sets the pictures of the floors. The first ones have numbers, the others have ranks starting with `startRank`.
  void SetNodeVisSprites(std::int32_t nonrankedFloors, std::int32_t startRank);

 protected:
  void SetView() override;
  void SetUpNodes() override;
  void SetView_IsAvailable(bool available) override;
  void SetNodeContainerActive(bool active) override;
  void SetProgressBarShowing(bool showing) override;

  /// Shows the selected floor.
  void Refresh();
  /// Selects the same floor as before, at first the last attempted one.
  void RefreshNodes();
  virtual std::int32_t LastAttempted() const;

  engine::Ref<engine::Button> leftButton, rightButton, goButton;

 private:
  void Select(std::int32_t index);
  void UpdateNodeContainerState();

  /// Scrolls the selected floor to the centre.
  void Scroll();

  engine::Ref<engine::ScrollView> buttonLayout;
  float scrollSpeed = 0;
  bool AllowScrolling = true;
  std::int32_t NON_RANKED_FLOORS = 0;

  std::int32_t selectedIndex_ = 0;
  bool isAvailable_ = false;
  bool isScrolling_ = false;
};

}  // namespace corvane
