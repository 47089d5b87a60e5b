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

/// Shows the difficulty that is played; a tap lists them all.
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
  /// Once the server agrees.
  void SetDifficulty(const Difficulty& difficulty);

  engine::Ref<engine::Button> difficultyButton_;
  engine::Ref<engine::Text> difficultyButtonText_;
  engine::Ref<ScrollViewContentController> difficultyScrollView_;
  std::shared_ptr<StoryRegion> region_;
};

/// The nodes of a region of the story, in the difficulty that the player has chosen.
class StoryRegionView : public engine::Component, public CellsOf<StoryNodeCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void OnDisabled() override;

  void Init(std::shared_ptr<StoryRegion> region);
  /// As a tap on the node's button, once the list has made it.
  void PlayMission(std::string_view nodeKey);
  /// Does nothing when there is no such node.
  void ScrollToNode(std::int32_t index);

 private:
  int NumberOfCellsInTable() override { return static_cast<int>(nodes_.size()); }
  void ConfigureCellForIndex(StoryNodeCell& cell, int index) override;
  void Refresh();
  void PlayAwaited();
  /// Which takes the place of the view.
  void ShowRaid();
  /// For developers: the region counts as won.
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
  std::string nextBattle_;  // difficulty and node that the list was last scrolled to
};

}  // namespace corvane
