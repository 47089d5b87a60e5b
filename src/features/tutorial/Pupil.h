#pragma once

#include <functional>

namespace corvane {

/// What a running tutorial, or what has come between, wants the player to do now: for the tour and for tests, which do
/// it and nothing else. Empty while there is nothing to do.
std::function<void()> NextStepOfTutorial();

}  // namespace corvane
