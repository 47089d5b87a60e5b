#include "features/equipment/Proposals.h"

#include "account/items/Jewel.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "features/equipment/events.h"
#include "foundation/Localized.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/JewelVis.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

// Ignores lost connections, which the login restores.
void Proposals::ShowFailure(ResponseResult result) {
  if (result == ResponseResult::CANCELLED) return;
  if (result == ResponseResult::FAILURE) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("");
  TellPlayer("equipment_inventory_auto_equip_failure_title", "equipment_inventory_auto_equip_failure_message");
}

void Proposals::Say(const std::string& what) { TellPlayer(what + "_title", what + "_message"); }

void Proposals::Finish(const std::string& what, TutorialSignal::Kind kind) {
  EventManager::Fire(RefreshEquipmentScreenEvent());
  Say(what + "_success");
  EventManager::Fire(TutorialSignal(kind));
}

void Proposals::CloseWhenOver(ScreenDialogController& dialog) {
  dialog.Listen<RefreshEquipmentScreenEvent>([&dialog](const auto&) { ScreenDirector::Director().Close(dialog); });
}

void ProposedJewelCell::Bind(engine::Binding& bind) {
  bind("jewelVis", jewelVis_);
  bind("chooseButton", chooseButton_);
  bind("chooseButtonText", chooseButtonText_, engine::Need::Optional);
  bind("gainText", gainText_, engine::Need::Optional);
}

void ProposedJewelCell::OnCreated() {
  chooseButton_->onChanged.Add([this](bool isOn) { onChosen(isOn); });
}

void ProposedJewelCell::Show(const std::shared_ptr<Jewel>& jewel, bool chosen, const std::string& label,
                             const std::string& gain) {
  jewelVis_->setJewel(jewel, jewel->jewelType);
  SafeSetActive(chooseButton_, !label.empty());
  NullSafeSetText(chooseButtonText_, label);
  NullSafeSetText(gainText_, gain);
  chooseButton_->SetOn(chosen, false);
}

}  // namespace corvane
