#pragma once

#include <string>

namespace corvane {

/// Returns the identity by which the platform service knows this device, and thereby the account of unregistered
/// players. Created on the first start and kept forever. Throws Error if it cannot be read or stored, because a new
/// identity would be a new player. Anybody who has it can play as this player, so it must not be logged, and only the
/// user can read the file.
std::string GetOrCreateUniqueIdentity();

}  // namespace corvane
