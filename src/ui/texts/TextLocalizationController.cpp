/*
 * Writes the localised text for a key to the text on the same object, and repeats this when the
 * language changes while it is enabled. Until the game data is loaded, a routine polls for it and
 * then localises once more. The remote class puts such controllers on other objects and gives them
 * their keys.
 */
#include "ui/texts/TextLocalizationController.h"

#include "engine/Binding.h"
#include "engine/ui/Text.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "gamedata/events.h"

namespace corvane {

void TextLocalizationController::Bind(engine::Binding& bind) { bind.Value("textId", textId, textId); }

void TextLocalizationController::OnEnabled() {
  localeChanged_ = EventManager::Listen<LocaleChanged>([this](const LocaleChanged&) { Localize(); });
  // Also makes up for a change of language that happened while this was disabled.
  Localize();
}

void TextLocalizationController::OnDisabled() {
  localeChanged_.Cancel();
  StopRoutines();
}

void TextLocalizationController::Localize() {
  engine::Text* const text = Object().Get<engine::Text>();
  if (!text)
    return Logger::Error("TextLocalizationController without a text to localise", Logger::LocalAndRemote,
                         {{"textId", textId}, {"gameObjectName", Object().Name()}});
  // Before the game data is loaded, only built-in texts are available.
  auto* const service = Services::Find<LocalizationService>();
  std::string words = service ? service->GetLocalizedString(textId) : std::string();
  // An empty result or the key itself counts as unknown. Before the game data is loaded, the label
  // then keeps its present text instead of showing the key.
  const bool known = !words.empty() && words != textId;
  if (GameData::IsLoaded() || known) text->SetText(std::move(words));
  if (GameData::IsLoaded()) return;
  // Localize can run again while a routine is still polling, and this keeps it to one. The call
  // from LocalizeSoon returns above, because the data is loaded by then.
  StopRoutines();
  Run(LocalizeSoon());
}

engine::Routine TextLocalizationController::LocalizeSoon() {
  while (!GameData::IsLoaded()) co_await engine::RealSeconds(0.1);
  Localize();
}

void TextLocalizationControllerRemote::Bind(engine::Binding& bind) {
  bind.Value("SuffixToAppend", SuffixToAppend);
  bind("text", texts_, engine::Need::Optional);
  bind.Value("LocalizationKey", keys_);
}

void TextLocalizationControllerRemote::OnCreated() {
  // The fallback is the name of the object that holds this component. On "shop", the keys "title"
  // and "body" become "title_shop" and "body_shop".
  const std::string& suffix = SuffixToAppend.empty() ? Object().Name() : SuffixToAppend;
  for (std::size_t i = 0; i < std::min(texts_.size(), keys_.size()); ++i) {
    if (!texts_[i]) continue;
    auto& controller = texts_[i]->Object().GetOrAdd<TextLocalizationController>();
    controller.textId = keys_[i] + '_' + suffix;
    // An inactive controller localises in OnEnabled instead.
    if (controller.ActiveAndEnabled()) controller.Localize();
  }
}

}  // namespace corvane
