#pragma once

namespace corvane {

/// Whether progress in the story is shown on the map. Tutorials switch it off while they lead the way.
struct MapNotifications {
  static inline bool showMapNotifs = true;
  /// What the map does about news of regions, the story and its unlocks.
  static void Register();
};

}  // namespace corvane
