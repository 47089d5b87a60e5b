#pragma once

namespace corvane {

/// Calls the `Register.cpp` of every feature, which registers its screens, components, conditions, event actions, HUD
/// rows, examples and account data.
void RegisterFeatures();

}  // namespace corvane
