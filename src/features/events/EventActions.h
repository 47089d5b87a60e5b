#pragma once

#include <functional>
#include <string>

namespace corvane {

/// Leads the player to what quests, events and hints speak of: "worldmap|region|story_2", "profile|rename". What stands
/// first says where to, the rest what to show there. Unknown ones do nothing. `onDone` is called when it shows.
void PerformAction(const std::string& action, std::function<void()> onDone = nullptr);

struct EventActions {
  struct Action {
    std::string subData, extraData;
    std::function<void()> onDone;  ///< never null
  };
  /// Features add at the start where they can lead to.
  static void Add(std::string key, std::function<void(const Action&)> perform);
};

/// The game's own ways.
void RegisterEventActions();

}  // namespace corvane
