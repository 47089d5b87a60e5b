#pragma once

#include <string>

namespace corvane {

/// By which the platform service knows this device, and with it the account of everybody who never registered. It is
/// made on the first start and kept for good. Throws Error when it cannot be read or kept: a new one would be another
/// player. Who has it can play as this player: it belongs in no log, and only the user can read it.
std::string GetOrCreateUniqueIdentity();

}  // namespace corvane
