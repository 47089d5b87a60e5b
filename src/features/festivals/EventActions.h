#pragma once

#include <functional>
#include <string>

namespace corvane {

/// Leads the player to what quests, events and hints speak of: "worldmap|region|story_2", "profile|rename". What stands
/// first says where to, the rest what to show there. Unknown ones do nothing. `onDone` is called when it shows.
void PerformAction(const std::string& action, std::function<void()> onDone = nullptr);

/// False for one that is unknown, or leads to a part of the game that there is not.
bool LeadsOn(const std::string& action);

struct EventActions {
  struct Action {
    std::string subData, extraData;
    std::function<void()> onDone;  ///< never null
  };
  /// Features add at the start where they can lead to; who needs a screen for it names that.
  static void Add(std::string key, std::function<void(const Action&)> perform, std::string screenKey = {});
};

}  // namespace corvane
