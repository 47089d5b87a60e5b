#pragma once

#include "account/ConditionsChecker.h"

namespace corvane {

/// Conditions such as "quest_completed first_steps".
std::span<const ConditionsChecker::Condition> QuestConditions();

}  // namespace corvane
