#pragma once

#include "battle/show/AnimationSequenceController.h"

namespace corvane {

class BaseMissionVisualizer;

/// Does on the stage what the steps of a battle say: each kind in a struct of its own (the files beside this one).
/// Units are looked up when a step acts; what is no longer there is left alone.
std::unique_ptr<StepPlayer> MakeStepsOnScreen(BaseMissionVisualizer& screen);

}  // namespace corvane
