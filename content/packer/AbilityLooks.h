#pragma once

#include <string>

namespace corvane {
struct AbilityXML;
}

namespace corvane::content {

/// Adds the default visuals of an ability if its rules do not define them: the owner's movement, projectiles and
/// effects on the target. `near` is true for units that leap at their enemies.
void GiveLooks(AbilityXML& ability, const std::string& element, bool near);

}  // namespace corvane::content
