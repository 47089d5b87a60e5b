#pragma once

#include "foundation/EventManager.h"

namespace corvane {

// Attacks that one has seen through; tutorials count them.
struct TutorialCountPlayerAttackMessage : EventManagerEvent {};
struct TutorialCountEnemyAttackMessage : EventManagerEvent {};

}  // namespace corvane
