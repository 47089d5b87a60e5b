#pragma once

#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

class TutorialRewardItemPanel;

/// "TutorialItemRewardDialog": what a tutorial's story says the player has got. Nothing is granted.
class TutorialItemRewardDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

  using Texts = std::vector<std::string>;
  /// An item's picture may be followed by a colon and more; names and titles are keys, and may be fewer.
  void show(const Texts& rewardImages, const Texts& rewardNames, const Texts& itemTitles, int softCurrencyAmount = 0);
  void close() { DialogDidConfirm(); }

 private:
  std::vector<engine::Ref<TutorialRewardItemPanel>> rewardItemPanels_;
  std::vector<engine::Ref<engine::Button>> extraButtonsToDisable_;
  engine::Ref<engine::Button> okButton_;
};

}  // namespace corvane
