#pragma once

namespace corvane {

/// Does what a running tutorial asks for, as a player would who does nothing else: for the tour and for tests. False
/// while there is nothing to tap.
bool FollowTutorial();

}  // namespace corvane
