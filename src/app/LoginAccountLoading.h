#pragma once

#include "account/LoginAccountData.h"
#include "engine/Routine.h"

namespace corvane {

class LoginSteps;

/// Loads all data of the player step by step. Throws LoginFailure if an answer does not arrive or the server refuses
/// essential data.
engine::RoutineOf<LoginAccountData> LoadAccountData(LoginSteps& steps);

}  // namespace corvane
