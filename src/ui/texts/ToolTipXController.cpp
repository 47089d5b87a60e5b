/*
 * Turns presses on an object into calls to the shared tooltip manager. On creation a controller
 * registers its listeners and hands itself to the injectable widgets beside it, which can store
 * texts through Request. A press passes the controller to StateOn, which reads the stored texts at
 * that moment, and a release calls StateOff.
 */
#include "ui/texts/ToolTipXController.h"

#include "foundation/LocalizationService.h"
#include "ui/texts/ToolTipXManager.h"

namespace corvane {

void ToolTipXController::OnCreated() {
  AddListeners();
  for (engine::Component* component : Object().Components())
    if (auto* widget = dynamic_cast<IToolTipXInjectable*>(component)) widget->InjectTTX(*this);
}

void ToolTipXController::AddListeners() {
  onPress.Add([this] { OnPress(); });
  onRelease.Add([this] { OnRelease(); });
}

void ToolTipXController::Request(std::string title, std::string desc) {
  title_ = std::move(title);
  desc_ = std::move(desc);
}

void ToolTipXController::OnPress() {
  shown_ = true;
  if (ToolTipXManager* manager = ToolTipXManager::Instance()) manager->StateOn(*this);
}

void ToolTipXController::OnRelease() {
  shown_ = false;
  if (ToolTipXManager* manager = ToolTipXManager::Instance()) manager->StateOff();
}

void ToolTipXController::OnDisabled() {
  if (shown_) OnRelease();  // hidden objects receive no release event
}

void ToolTipXControllerLongPress::Bind(engine::Binding& bind) {
  ToolTipXController::Bind(bind);
  bind("_longPress", longPress_, engine::Need::Optional);
  bind.Value("hint", hint_);
}

void ToolTipXControllerLongPress::AddListeners() {
  // With a hint, a missing long-press trigger is added to the object; without one, the controller
  // reacts only if a trigger is already there.
  if (!longPress_)
    longPress_ = hint_.empty() ? Object().Get<LongPressEventTrigger>() : &Object().GetOrAdd<LongPressEventTrigger>();
  if (!longPress_) return;
  longPress_->onLongPress.Add(Bound(this, [this] {
    // The hint must be stored before OnPress, because StateOn reads the texts at once and shows
    // nothing if both are empty.
    if (!hint_.empty()) SafeRequest(this, hint_, {}, true);
    OnPress();
  }));
  onRelease.Add([this] { OnRelease(); });
}

void SafeRequest(const engine::Ref<ToolTipXController>& controller, std::string title, std::string desc,
                 bool needsLocalization) {
  if (!controller) return;
  if (needsLocalization)
    for (std::string* text : {&title, &desc})
      if (!text->empty()) *text = Services::Get<LocalizationService>().GetLocalizedString(*text, {});
  controller->Request(std::move(title), std::move(desc));
}

}  // namespace corvane
