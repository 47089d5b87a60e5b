#include "account/PersonalText.h"

#include "account/ClientAccountData.h"
#include "foundation/Localized.h"

namespace corvane {

std::string getPersonalizedLocalizedString(std::string_view key, std::initializer_list<FormatArgument> arguments) {
  constexpr std::string_view place = "%p";
  std::string text = Localized(key, arguments);
  if (!Session::Current().HasLocalPlayer()) return text;
  const std::string& name = LocalPlayer().AccountName();
  for (std::size_t at = 0; (at = text.find(place, at)) != text.npos; at += name.size())
    text.replace(at, place.size(), name);
  return text;
}

}  // namespace corvane
