#pragma once

#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {

class TutorialRewardItemPanel;

/// "TutorialItemRewardDialog": rewards that exist only in a tutorial's story. Nothing is granted.
class TutorialItemRewardDialog : public ScreenDialogController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

  using Texts = std::vector<std::string>;
  /// Text after a colon in an image name is ignored. Names and titles are text keys and may be fewer than the images.
  void show(const Texts& rewardImages, const Texts& rewardNames, const Texts& itemTitles, int softCurrencyAmount = 0);
  void close() { DialogDidConfirm(); }

 private:
  std::vector<engine::Ref<TutorialRewardItemPanel>> rewardItemPanels_;
  std::vector<engine::Ref<engine::Button>> extraButtonsToDisable_;
  engine::Ref<engine::Button> okButton_;
};

}  // namespace corvane
