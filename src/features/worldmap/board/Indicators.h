#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Table.h"

namespace corvane {

/// The row that shows an icon over a place of the map or its lists now: the first one for that place whose conditions
/// and time hold. No row when there is none. Its "icon", "iconBundle" and "priority" say what shows.
Row FindIndicator(std::string_view locationID);

struct MapIcon {
  std::string bundle, icon;
};
/// What could show over a place where these currencies can be found while their festival runs: they, or the row above
/// where it is more important, or either.
std::vector<MapIcon> FindIcons(std::string_view locationID, std::span<const std::string> festivalCurrencies);

}  // namespace corvane
