#pragma once

#include <functional>
#include <string>

namespace corvane {

/// Performs an action of a quest, event or hint, such as "worldmap|region|story_2" or "profile|rename": the target,
/// then what to show there. Ignores unknown actions. `onDone` is called when the target is shown.
void PerformAction(const std::string& action, std::function<void()> onDone = nullptr);

/// Returns false if the action is unknown or its screen does not exist.
bool LeadsOn(const std::string& action);

struct EventActions {
  struct Action {
    std::string subData, extraData;
    std::function<void()> onDone;  ///< never null
  };
  /// Called by features at startup. `screenKey` names a screen that the action needs.
  static void Add(std::string key, std::function<void(const Action&)> perform, std::string screenKey = {});
};

}  // namespace corvane
