#pragma once

// Included by every generated header.
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/DateTime.h"
#include "foundation/QxGukey.h"
#include "protocol/EnumNames.h"
#include "protocol/QxNetMessageBase.h"
