#pragma once

#include <unicode/locid.h>

#include "foundation/DateText.h"
#include "foundation/DecimalNumber.h"

namespace corvane {

/// Read the number and date formats of a language from ICU. This is slow, so callers keep the result.
NumberSigns ReadNumberSigns(const icu::Locale& locale);
DateNames ReadDateNames(const icu::Locale& locale);

}  // namespace corvane
