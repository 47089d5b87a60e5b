/*
 * Builds a panel from a template when it is first enabled, then forwards the hero and the dialog
 * notices to it. A hero set earlier is kept by the base class and handed over here, while earlier
 * dialog notices are dropped.
 */
#include "ui/controls/PanelBase.h"

namespace corvane {

void TemplatePanelBase::OnEnabled() {
  if (instance_ || !panelTemplate_.HasTemplate()) return;
  instance_ = &panelTemplate_.Copy(&Object());
  instance_->Object().SetPlace(engine::Place::Stretched());
  instance_->Object().SetActive(true);
  if (currentCharacter_) instance_->setCharacter(currentCharacter_);
}

void TemplatePanelBase::setCharacter(std::shared_ptr<Character> hero) {
  PanelBase::setCharacter(hero);
  if (instance_) instance_->setCharacter(std::move(hero));
}

void TemplatePanelBase::ParentScreenDidPresentDialog() {
  if (instance_) instance_->ParentScreenDidPresentDialog();
}

void TemplatePanelBase::ParentScreenDidHideDialog() {
  if (instance_) instance_->ParentScreenDidHideDialog();
}

}  // namespace corvane
