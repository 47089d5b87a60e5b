#pragma once

#include <functional>

#include "engine/Routine.h"
#include "engine/scene/Ref.h"

namespace engine {
class Slider;
}

namespace corvane {

// These do nothing if the slider is missing.

void SafeSetValue(const engine::Ref<engine::Slider>& slider, float value);
void SafeSetValue(const engine::Ref<engine::Slider>& slider, float value, float max);
/// Moves the slider. The full length takes this many steps.
engine::RoutineHandle SafeSetValueAnimated(const engine::Ref<engine::Slider>& slider, float startValue, float endValue,
                                           int animFrames, std::function<void()> callback = {});

}  // namespace corvane
