#include "features/tutorial/TutorialItemRewardDialog.h"

#include "features/rewards/TutorialRewardItemPanel.h"

namespace corvane {

void TutorialItemRewardDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("rewardItemPanels", rewardItemPanels_);
  bind("extraButtonsToDisable", extraButtonsToDisable_, engine::Need::Optional);
  bind("okButton", okButton_);
  bind.Action("close", [this] { close(); });
}

void TutorialItemRewardDialog::BeginScreen() {
  for (const auto& panel : rewardItemPanels_) panel->Object().SetActive(false);
}

void TutorialItemRewardDialog::show(const Texts& rewardImages, const Texts& rewardNames, const Texts& itemTitles,
                                    int /*softCurrencyAmount*/) {
  const std::size_t shown = std::min(rewardImages.size(), rewardItemPanels_.size());
  for (std::size_t i = 0; i < shown; ++i) {
    const std::string& image = rewardImages[i];
    rewardItemPanels_[i]->Object().SetActive(true);
    rewardItemPanels_[i]->setItemImage(image.substr(0, image.find(':')), i < rewardNames.size() ? rewardNames[i] : "",
                                       0, 0, i < itemTitles.size() ? itemTitles[i] : "tutorial_fakereward_newitem");
  }
  for (const auto& button : extraButtonsToDisable_) button->Object().SetActive(false);
  if (shown == 0) close();
}

}  // namespace corvane
