#pragma once

#include <string>

#include "engine/Routine.h"
#include "foundation/Services.h"

namespace corvane {

/// The news that the makers publish with a version of the game.
class DevNotesManager : public IService {
 public:
  DevNotesManager(std::string text, std::string version, bool isPublished)
      : devNotesText(std::move(text)), devNotesVersion(std::move(version)), isPublished(isPublished) {}

  /// Registers the notes, once a run, when the game data is there. They come from the content server, whose address for
  /// this version ends in a slash; the device keeps them until there are others. Localised texts serve when that fails,
  /// until the next login. Takes five seconds at most, and nobody needs to wait for it.
  static engine::Routine LoadDevNotes(std::string contentAddress);

  bool HasViewedCurrentVersion() const;
  void OnView();

  std::string devNotesText;
  std::string devNotesVersion;
  bool isPublished;
};

}  // namespace corvane
