#pragma once

#include <string>

namespace corvane {

/// By which the platform service knows this device, and with it the account of everybody who never registered. It is
/// made on the first start and kept for good. Throws Error when it cannot be read or kept: a new one would be another
/// player. It belongs in no log.
std::string GetOrCreateUniqueIdentity();

}  // namespace corvane
