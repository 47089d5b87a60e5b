#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "features/worldmap/story/StoryNodeCell.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class DifficultyScrollViewContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetDifficulty(const Difficulty& difficulty);

 private:
  engine::Ref<engine::Text> label_, opensAfterText_;
  engine::Ref<engine::SceneObject> lockedIcon_;
};

/// Shows the current difficulty. A tap opens the list of all.
class StoryRegionDifficultyScrollView : public engine::Component,
                                        public ItemsOf<DifficultyScrollViewContentCell, Difficulty> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Init(std::shared_ptr<StoryRegion> region);

 private:
  void Show(DifficultyScrollViewContentCell& cell, const Difficulty& difficulty) override {
    cell.SetDifficulty(difficulty);
  }
  void Selected(const Difficulty& difficulty) override;
  /// Takes effect after the server has agreed.
  void SetDifficulty(const Difficulty& difficulty);

  engine::Ref<engine::Button> difficultyButton_;
  engine::Ref<engine::Text> difficultyButtonText_;
  engine::Ref<ScrollViewContentController> difficultyScrollView_;
  std::shared_ptr<StoryRegion> region_;
};

/// The nodes of a story region in the selected difficulty.
class StoryRegionView : public engine::Component, public CellsOf<StoryNodeCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void OnDisabled() override;

  void Init(std::shared_ptr<StoryRegion> region);
  /// Acts like a tap on the node's button, after the list has created it.
  void PlayMission(std::string_view nodeKey);
  /// Does nothing if the node does not exist.
  void ScrollToNode(std::int32_t index);

 private:
  int NumberOfCellsInTable() override { return static_cast<int>(nodes_.size()); }
  void ConfigureCellForIndex(StoryNodeCell& cell, int index) override;
  void Refresh();
  void PlayAwaited();
  /// Replaces the view by the raid.
  void ShowRaid();
  /// For testers: completes the region.
  void OnDebugSkipClicked() const;

  engine::Ref<engine::Text> title_;
  engine::Ref<engine::Image> regionImage_;
  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<StoryRegionDifficultyScrollView> difficultyScrollView_;
  engine::Ref<engine::Button> raidProgressButton_;
  std::shared_ptr<StoryRegion> region_;
  std::vector<StoryRegion::Node> nodes_;
  Subscription regionUpdated_;
  bool openedRaidScreen_ = false;
  std::string nodeToPlay_;
  std::string nextBattle_;  // difficulty and node of the last scroll position
};

}  // namespace corvane
