#pragma once

#include "account/FeatureManager.h"

namespace corvane {

class Character;

/// Returns true if the player lends the hero to friends.
bool IsLent(const Character& hero);
/// Tells why a hero cannot be used, with a button that leads to the place where it is busy.
void ShowWhyBusy(const Character& hero);
/// Tells the player where a hero is busy. Returns false if it is not busy in this context.
bool ShowWhyAway(const Character& hero, BusyContext context = BusyContext::Any);

}  // namespace corvane
