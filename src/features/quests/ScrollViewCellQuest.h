/*
 * Declares the list cell that presents one quest. Show may be called again with another quest, and
 * the private methods then refresh progress and countdown from the stored instance.
 */
#pragma once

#include <memory>
#include <vector>

#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class QuestRewardControl;
struct QuestInstance;

/// A quest in the log with its objective, progress and rewards.
class ScrollViewCellQuest final : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void Show(std::shared_ptr<QuestInstance> quest);

 private:
  void ShowProgress();
  void ShowExpiration(const std::string& timespans);

  engine::Ref<engine::Text> questNameTMP_, objectiveCountText_, expiresText_;
  engine::Ref<engine::Button> claimRewardsButton_, goButton_;
  engine::Ref<engine::SceneObject> completedObject_;
  engine::Ref<engine::Slider> progressSlider_;
  std::vector<engine::Ref<QuestRewardControl>> questRewardControls_;
  // Shared with the caller of Show. It must be set before ShowProgress runs, which reads it
  // without a check.
  std::shared_ptr<QuestInstance> questInstance_;
};

}  // namespace corvane
