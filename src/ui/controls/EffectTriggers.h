#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"

namespace corvane {

/// Restarts one of the effects below an object and hides the others. Templates can omit effects.
void PlayEffect(const engine::Ref<engine::SceneObject>& effects, std::string_view name);
void StopEffects(const engine::Ref<engine::SceneObject>& effects);

}  // namespace corvane
