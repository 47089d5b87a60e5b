#pragma once

#include <string_view>

#include "foundation/Table.h"

namespace corvane {

/// The row that shows an icon over a place of the map or its lists now: the first one for that place whose conditions
/// and time hold. No row when there is none. Its "icon", "iconBundle" and "priority" say what shows.
Row FindIndicator(std::string_view locationID);

}  // namespace corvane
