#pragma once

#include "account/ConditionsChecker.h"

namespace corvane {

/// "quest_completed first_steps" and its like.
std::span<const ConditionsChecker::Condition> QuestConditions();

}  // namespace corvane
