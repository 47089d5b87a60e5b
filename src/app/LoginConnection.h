#pragma once

#include <string>

#include "engine/Routine.h"
#include "foundation/QxGukey.h"
#include "net/ProtocolOptions.h"
#include "net/TapShieldType.h"

namespace corvane {

class GameLaunchData;

// Steps between launch and account. Both throw LoginFailure.

/// Connects over TCP, then over ENet if launch data and server offer it. A failed ENet connection takes seconds, so the
/// caller must keep `hostWithoutUdp` for the next attempt.
engine::Routine ConnectToGameServer(const GameLaunchData& launch, std::string& hostWithoutUdp);

/// The protocol of the last connection.
ProtocolType LastProtocol();

/// Logs the player in. `abandonedAccount` is the account left by a recovery, or empty. Returns the server's region.
engine::RoutineOf<std::string> LogPlayerIn(const GameLaunchData& launch, QxGukey abandonedAccount,
                                           TapShieldType shield);

/// Returns a text such as "UTC+05:30" in the server's format, and "UTC00:00:" without an offset.
std::string TimeZoneText(int offsetMinutes);

}  // namespace corvane
