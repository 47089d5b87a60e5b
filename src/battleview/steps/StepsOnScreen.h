#pragma once

#include "battle/show/AnimationSequenceController.h"

namespace corvane {

class BaseMissionVisualizer;

/// Implements the steps of a battle on the stage, with a class for each kind in the other files of this folder. Units
/// are looked up when a step acts. Missing ones are ignored.
std::unique_ptr<StepPlayer> MakeStepsOnScreen(BaseMissionVisualizer& screen);

}  // namespace corvane
