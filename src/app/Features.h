#pragma once

namespace corvane {

/// Lets every feature announce itself: its screens, components, conditions, event actions, HUD rows, examples and its
/// part of the account. Each does so in the `Register.cpp` of its folder.
void RegisterFeatures();

}  // namespace corvane
