#pragma once

#include <string_view>
#include <vector>

#include "account/FeatureManager.h"
#include "protocol/guildwar.h"

namespace corvane {

class JsonObject;

/// The last attacks on the player's nodes in guild wars of every kind, the oldest first. They are kept on the device,
/// as the server forgets what the player has seen, and lead to the replays.
class DefenseEvents final : public FeatureManager {
 public:
  static constexpr std::string_view MOST_RECENT_DEFENSE_EVENTS_PREFS_KEY = "mostRecentDefenseEvents";
  static constexpr std::size_t MAXIMUM_DEFENSE_EVENTS = 10;

  explicit DefenseEvents(ClientAccountData&) { Load(); }

  const std::vector<QxGuildWar_DefenseEvent>& Recent() const { return recent_; }
  /// Those that are there already stay as they are.
  void Add(const std::vector<QxGuildWar_DefenseEvent>& events);

 private:
  void Load();
  void Save() const;

  std::vector<QxGuildWar_DefenseEvent> recent_;
};

}  // namespace corvane
