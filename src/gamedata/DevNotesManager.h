#pragma once

#include <string>

#include "engine/Routine.h"
#include "foundation/Services.h"

namespace corvane {

/// The makers' news about a version of the game.
class DevNotesManager : public IService {
 public:
  DevNotesManager(std::string text, std::string version, bool isPublished)
      : devNotesText(std::move(text)), devNotesVersion(std::move(version)), isPublished(isPublished) {}

  /// Loads the notes once per run, after the game data. `contentAddress` is the folder of this version on the content
  /// server and ends with a slash. The device keeps them until newer ones exist. If loading fails, localised texts
  /// replace them until the next login. Takes at most five seconds; callers need not wait.
  static engine::Routine LoadDevNotes(std::string contentAddress);

  bool HasViewedCurrentVersion() const;
  void OnView();

  std::string devNotesText;
  std::string devNotesVersion;
  bool isPublished;
};

}  // namespace corvane
