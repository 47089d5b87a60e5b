#pragma once

#include <unicode/locid.h>

#include "foundation/DateText.h"
#include "foundation/DecimalNumber.h"

namespace corvane {

/// What the language library knows of a language's numbers and dates. Reading it takes far longer than using it.
NumberSigns ReadNumberSigns(const icu::Locale& locale);
DateNames ReadDateNames(const icu::Locale& locale);

}  // namespace corvane
