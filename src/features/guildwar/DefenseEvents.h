#pragma once

#include <string_view>
#include <vector>

#include "account/FeatureManager.h"
#include "protocol/guildwar.h"

namespace corvane {

class JsonObject;

/// The last attacks on the player's nodes in all guild wars, oldest first, with their replays. Stored on the device,
/// because the server forgets events that the player has seen.
class DefenseEvents final : public FeatureManager {
 public:
  static constexpr std::string_view MOST_RECENT_DEFENSE_EVENTS_PREFS_KEY = "mostRecentDefenseEvents";
  static constexpr std::size_t MAXIMUM_DEFENSE_EVENTS = 10;

  explicit DefenseEvents(ClientAccountData&) { Load(); }

  const std::vector<QxGuildWar_DefenseEvent>& Recent() const { return recent_; }
  /// Ignores events that are already stored.
  void Add(const std::vector<QxGuildWar_DefenseEvent>& events);

 private:
  void Load();
  void Save() const;

  std::vector<QxGuildWar_DefenseEvent> recent_;
};

}  // namespace corvane
