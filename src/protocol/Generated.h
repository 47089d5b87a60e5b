#pragma once

// What every generated header builds on.
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/DateTime.h"
#include "foundation/QxGukey.h"
#include "protocol/EnumNames.h"
#include "protocol/QxNetMessageBase.h"
