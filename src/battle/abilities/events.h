#pragma once

#include "foundation/EventManager.h"

namespace corvane {

// Fired after the player has seen an attack. Counted by tutorials.
struct TutorialCountPlayerAttackMessage : EventManagerEvent {};
struct TutorialCountEnemyAttackMessage : EventManagerEvent {};

}  // namespace corvane
