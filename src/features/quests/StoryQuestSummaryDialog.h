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

/// "StoryQuestSummary": what a quest of the story is about, how far it is, where it goes on, and what it gives.
class StoryQuestSummaryDialog final : public ScreenDialogController {
 public:
  using Quest = std::shared_ptr<QuestInstance>;

  /// Some quests have a dialog of their own, which their sub type names: "HeroRescue|lost_crew".
  static void PushQuestDialog(const Quest& quest, bool allowCancel = true);
  /// The last words of the story, and then the rewards. Cancels a quest that is not done yet.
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
