#pragma once

#include "account/LoginAccountData.h"
#include "engine/Routine.h"

namespace corvane {

class LoginSteps;

/// Asks the server for all that the player has, step by step. Throws LoginFailure when an answer stays out, or when the
/// server refuses to tell what the player owns.
engine::RoutineOf<LoginAccountData> LoadAccountData(LoginSteps& steps);

/// The tables that the server decides, once more: they may have changed while the connection was lost.
engine::Routine RefreshServerTables();

}  // namespace corvane
