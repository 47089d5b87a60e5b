#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "engine/ui/LayoutGroup.h"
#include "features/pathoftheancients/PathOfTheAncientsNodeVis.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class ScrollView;
class Slider;
}  // namespace engine

namespace corvane {

/// "PathOfTheAncients": all nodes of the path from left to right. The nodes of a fork are stacked. The player must win
/// all of them, each with other heroes.
class PathOfTheAncientsScreenController final : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  void BeginScreen() override;
  void ScreenDidAppear() override;

 private:
  struct Node {
    PathNode data;
    engine::Ref<PathOfTheAncientsNodeVis> vis;
  };

  void LoadPath();
  engine::SceneObject& PlaceFor(const PathNode& node);
  void Refresh();
  void RefreshProgress();
  void RefreshButtons();
  static std::function<void()> ActionOf(const PathNode& node);
  engine::Routine CountDown();
  engine::Routine ScrollToLastCheckpoint();
  void ScrollToTarget(const engine::SceneObject& target, float offset);

  engine::Ref<engine::SceneObject> baseLayoutGroup_;
  engine::Ref<engine::ScrollView> scrollview_;
  engine::Prototype<PathOfTheAncientsNodeVis> checkpointTemplate_, standardTemplate_, survivalTemplate_, splitTemplate_;
  engine::Prototype<engine::VerticalLayout> splitGroupTemplate_;
  engine::Ref<RewardItemVis> nextRewardVis_;
  engine::Ref<engine::Button> resetButton_, resetLastCheckpointButton_;
  engine::Ref<engine::Text> resetButtonLabel_, timeRemainingText_, checkpointProgressText_, inactiveText_;
  engine::Ref<engine::Slider> checkpointProgress_;

  std::string pathID_;  // path that is shown
  std::string camp_;    // the camp in view; empty at the start
  DateTime end_;        // of the current week
  std::vector<Node> nodes_;
  std::map<std::string, engine::Ref<engine::VerticalLayout>> splitGroups_;  // by phase and fork
};

}  // namespace corvane
