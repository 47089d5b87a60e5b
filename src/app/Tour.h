#pragma once

#include <string>

namespace corvane {

/// Until the player is logged in and sees the first screen. Throws Error when that does not happen.
void AwaitLogin();

/// Plays as somebody would who sees the game for the first time, up to the second battle, and saves pictures of what
/// shows in `pictures/`. Who has come far already visits the islands that open later.
/// Throws Error when the way is barred.
void Tour();

/// As a window shows it and as a phone does.
void SavePictures(const std::string& name);

}  // namespace corvane
