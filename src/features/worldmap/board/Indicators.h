#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Table.h"

namespace corvane {

/// Returns the first row for this place whose conditions and time are fulfilled, or an empty row. Its "icon",
/// "iconBundle" and "priority" define the display.
Row FindIndicator(std::string_view locationID);

struct MapIcon {
  std::string bundle, icon;
};
/// Returns the possible icons over a place: currencies available during their festival, and that of the row above. A
/// positive priority of the row hides the currencies. A negative one hides the row if there are currencies.
std::vector<MapIcon> FindIcons(std::string_view locationID, std::span<const std::string> festivalCurrencies);

}  // namespace corvane
