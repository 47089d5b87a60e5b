#pragma once

#include <string>

#include "engine/Routine.h"
#include "foundation/QxGukey.h"
#include "net/ProtocolOptions.h"
#include "net/TapShieldType.h"

namespace corvane {

class GameLaunchData;

// The way from the launch to a player whom the game server knows. Both throw LoginFailure.

/// Over TCP first, and then over ENet when launch and server offer it. To find out that a host cannot be reached over
/// ENet takes seconds, so the caller keeps which one that was.
engine::Routine ConnectToGameServer(const GameLaunchData& launch, std::string& hostWithoutUdp);

/// How the server was reached last.
ProtocolType LastProtocol();

/// Says who the player is, and which account a recovery has left behind, if any. Gives the server's region.
engine::RoutineOf<std::string> LogPlayerIn(const GameLaunchData& launch, QxGukey abandonedAccount,
                                           TapShieldType shield);

/// "UTC+05:30", as the server knows it; "UTC00:00:" without an offset.
std::string TimeZoneText(int offsetMinutes);

}  // namespace corvane
