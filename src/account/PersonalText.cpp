#include "account/PersonalText.h"

#include "account/ClientAccountData.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"

namespace corvane {

std::string getPersonalizedLocalizedString(std::string_view key, std::initializer_list<FormatArgument> arguments) {
  std::string text = Localized(key, arguments);
  return Session::Current().HasLocalPlayer() ? ReplaceAll(std::move(text), "%p", LocalPlayer().AccountName()) : text;
}

}  // namespace corvane
