/*
 * Fills in a localized text and puts the player's name in place of `%p`.
 */
#include "account/PersonalText.h"

#include "account/ClientAccountData.h"
#include "engine/ui/RichText.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"

namespace corvane {

std::string getPersonalizedLocalizedString(std::string_view key, std::initializer_list<FormatArgument> arguments) {
  std::string text = Localized(key, arguments);
  // Before there is a local player, `%p` stays in the text.
  if (!Session::Current().HasLocalPlayer()) return text;
  return ReplaceAll(std::move(text), "%p", engine::RichText::Verbatim(LocalPlayer().AccountName()));
}

}  // namespace corvane
