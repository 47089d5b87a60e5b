#pragma once

#include "features/worldmap/temples/TempleRegionCell.h"

namespace engine {
class ScrollView;
}

namespace corvane {

/// A region with its floors in a row that scrolls: the player goes from one to the next, and plays the one in the
/// middle.
class TempleRegionDifficultySelectorCell : public TempleRegionCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;

  /// Pictures of the floors: the first so many by their numbers, the others by ranks from that one on.
  void SetNodeVisSprites(std::int32_t nonrankedFloors, std::int32_t startRank);

 protected:
  void SetView() override;
  void SetUpNodes() override;
  void SetView_IsAvailable(bool available) override;
  void SetNodeContainerActive(bool active) override;
  void SetProgressBarShowing(bool showing) override;

  /// Shows what is chosen.
  void Refresh();
  /// The floor last tried is chosen.
  void RefreshNodes();
  virtual std::int32_t LastAttempted() const;

  engine::Ref<engine::Button> leftButton, rightButton, goButton;

 private:
  void Select(std::int32_t index);
  void UpdateNodeContainerState();

  /// On the way to the chosen floor, which is to stand in the middle.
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
