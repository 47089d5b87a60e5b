#pragma once

#include <string>

namespace corvane {
struct AbilityXML;
}

namespace corvane::content {

/// What an ability shows, where its rules don't say: how its owner moves, what flies, and what is seen where it
/// strikes. `near` are those who leap at their enemies.
void GiveLooks(AbilityXML& ability, const std::string& element, bool near);

}  // namespace corvane::content
