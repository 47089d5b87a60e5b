#pragma once

#include <string>

namespace corvane {

/// Until the player is logged in and sees the first screen. Throws Error when that does not happen.
void AwaitLogin();

/// Plays as somebody would who sees the game for the first time, up to the second battle, and saves pictures of what
/// shows in `pictures/`. Who has come far already visits the islands that open later, and all else that there is to do.
/// Throws Error when the way is barred.
void Tour();

/// Plays a tutorial's script on the map, or in its battle.
void PlayLesson(const std::string& script);
/// The same, does what it asks for, and saves a picture of each step. Throws Error when nothing is left to do.
void TakeLesson(const std::string& script);

/// As a window shows it and as a phone does.
void SavePictures(const std::string& name);

}  // namespace corvane
