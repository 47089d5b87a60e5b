#pragma once

#include <string>

namespace corvane {

/// Waits until the player is logged in and sees the first screen. Throws Error if this fails.
void AwaitLogin();

/// Plays the start of the game as a new player and saves pictures in `pictures/`. With an experienced player it visits
/// the places that open later and all other features. Throws Error if something does not work.
void Tour();

/// Plays a tutorial on the map or in its battle.
void PlayLesson(const std::string& script);
/// Plays a tutorial, follows its instructions and saves a picture of each step. Throws Error if it is stuck.
void TakeLesson(const std::string& script);

/// Saves pictures at the sizes of a window and a phone.
void SavePictures(const std::string& name);

}  // namespace corvane
