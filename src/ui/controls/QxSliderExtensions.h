#pragma once

#include <functional>

#include "engine/Routine.h"
#include "engine/scene/Ref.h"

namespace engine {
class Slider;
}

namespace corvane {

// Without a slider nothing happens.

void SafeSetValue(const engine::Ref<engine::Slider>& slider, float value);
void SafeSetValue(const engine::Ref<engine::Slider>& slider, float value, float max);
/// Moves it there: over so many steps for its whole length.
engine::RoutineHandle SafeSetValueAnimated(const engine::Ref<engine::Slider>& slider, float startValue, float endValue,
                                           int animFrames, std::function<void()> callback = {});

}  // namespace corvane
