#pragma once

namespace corvane {

/// Decides whether the map shows progress in the story. Tutorials turn this off.
struct MapNotifications {
  static inline bool showMapNotifs = true;
  /// Registers the reactions of the map to changes of regions and story.
  static void Register();
};

}  // namespace corvane
