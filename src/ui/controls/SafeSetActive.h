#pragma once

#include <type_traits>

#include "engine/scene/SceneObject.h"

namespace corvane {

/// Shows or hides a part that the template may omit.
template <class T>
void SafeSetActive(const engine::Ref<T>& part, bool active) {
  if (!part) return;
  if constexpr (std::is_same_v<T, engine::SceneObject>)
    part->SetActive(active);
  else
    part->Object().SetActive(active);
}

}  // namespace corvane
