#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class QuestRewardControl;
struct QuestInstance;

/// "StoryQuestSummary": a story quest with its progress and rewards, and a button that leads to it.
class StoryQuestSummaryDialog final : public ScreenDialogController {
 public:
  using Quest = std::shared_ptr<QuestInstance>;

  /// Opens the quest's dialog. Some quests name their own dialog in their subtype, such as "HeroRescue|lost_crew".
  static void PushQuestDialog(const Quest& quest, bool allowCancel = true);
  /// Starts the outro conversation and claims the rewards. Calls `cancel` if the quest is not completed.
  static void onClaimRewardsButtonPressedStatic(const Quest& quest, const std::function<void()>& confirm = {},
                                                const std::function<void()>& cancel = {});

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void DialogDidConfirm() override;
  void DialogDidCancel() override;

  void InitWithQuest(Quest quest);
  void SetAllowCancel(bool allowCancel);

 private:
  void MarkStoryAsSeen() const;

  engine::Ref<engine::Text> titleText_, summaryText_, progressText_;
  engine::Ref<engine::Slider> progressSlider_;
  std::vector<engine::Ref<QuestRewardControl>> questRewardControls_;
  engine::Ref<engine::Button> startButton_, goButton_, claimRewardsButton_, closeDialogButton_;
  Quest questInstance_;
};

}  // namespace corvane
