#pragma once

#include <functional>

#include "engine/Binding.h"
#include "features/pathoftheancients/PathOfTheAncientsData.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace corvane {

class RewardItemVis;

/// A node of the path. Each type of phase has its own template.
class PathOfTheAncientsNodeVis : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// The node cannot be tapped if `onClicked` is empty.
  void Show(const PathNode& node, PathNodeState state, std::function<void()> onClicked);

 private:
  engine::Ref<engine::Button> button_;
  engine::Ref<engine::SceneObject> checkmark_, lockImage_;
  engine::Ref<engine::Text> titleText_;
  engine::Ref<RewardItemVis> rewardVis_;
  engine::Ref<engine::Image> nodeImage_;
  std::function<void()> onClicked_;
};

}  // namespace corvane
