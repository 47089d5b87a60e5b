/*
 * Runs an action once, at creation, if the condition on the same object holds. ITAction finds the
 * condition and evaluates it; derived classes supply the test and the effect. Nothing is evaluated
 * again later.
 */
#include "ui/controls/IfThen.h"

#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"

namespace corvane {

void ITAction::OnCreated() {
  const auto* conditional = Object().Get<ITConditional>();
  // Without a condition on the object, the action does not run.
  if (conditional && conditional->Evaluate()) DoAction();
}

void ITConditionalGameDef::Bind(engine::Binding& bind) {
  bind.Value("gameDefKey", gameDefKey_);
  bind.Value("gameDefVal", gameDefVal_);
}

bool ITConditionalGameDef::Evaluate() const {
  if (gameDefKey_.empty()) return false;
  try {
    return EqualsIgnoringCase(GameData::Current().gameDefs.At(gameDefKey_).To<std::string>(), gameDefVal_);
  } catch (const Error&) {
    // A failed lookup counts as false, so a template with a wrong key is still created, just
    // without its action.
    Logger::Log("GameDef:'" + gameDefKey_ + "' used as a conditional but cannot be found", Logger::LocalAndRemote);
    return false;
  }
}

void ITActionActivateObjects::Bind(engine::Binding& bind) {
  constexpr std::pair<ActiveStyle, std::string_view> styles[] = {{ActiveStyle::Enable, "enable"},
                                                                 {ActiveStyle::Disable, "disable"}};
  bind("objects", objects_, engine::Need::Optional);
  bind.Value("style", style_, ActiveStyle::Enable, styles);
}

void ITActionActivateObjects::DoAction() {
  for (const auto& object : objects_)
    if (object) object->SetActive(style_ == ActiveStyle::Enable);
}

}  // namespace corvane
