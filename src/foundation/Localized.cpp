#include "foundation/Localized.h"

#include "foundation/LocalizationService.h"

namespace corvane {

std::string Localized(std::string_view key, std::initializer_list<FormatArgument> arguments) {
  return Services::Get<LocalizationService>().GetLocalizedString(key, arguments);
}

}  // namespace corvane
