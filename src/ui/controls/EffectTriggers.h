#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"

namespace corvane {

/// Effects of a screen are children of one object, which shows one of them at a time: this one now, from its beginning.
/// Templates may leave out any of them.
void PlayEffect(const engine::Ref<engine::SceneObject>& effects, std::string_view name);
void StopEffects(const engine::Ref<engine::SceneObject>& effects);

}  // namespace corvane
