#pragma once

#include <functional>

namespace corvane {

/// Returns the action that the running tutorial, or a dialog in front, expects from the player. The tour and tests use
/// it to follow tutorials. Empty if nothing can be done yet.
std::function<void()> NextStepOfTutorial();

}  // namespace corvane
