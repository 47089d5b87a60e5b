#pragma once

#include "engine/Driver.h"

namespace engine {

/// Names the elements for templates, each with its plain look. The driver calls both when it starts.
void RegisterElements();
/// Lets taps and tweens run with the driver until the hold goes.
[[nodiscard]] StepHold StartElements();

}  // namespace engine
