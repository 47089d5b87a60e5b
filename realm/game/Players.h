#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>

#include "realm/game/Announcement.h"
#include "realm/game/Guilds.h"
#include "realm/game/NewPlayer.h"
#include "realm/game/Player.h"
#include "realm/game/Scores.h"

namespace corvane::realm {

struct FirstWar;
struct SecondWar;
template <class Kind>
class GuildWars;

/// All who live in this realm: some made-up players, who are friends, neighbours and rivals everywhere, and whoever
/// came since. On the realm's loop only.
class Players : public FeatureData {
 public:
  /// Begins where the last run ended, if its world is given.
  Players(Loop& loop, const Content& content, NewPlayer newPlayer, const JsonObject& world = {});
  /// For the next run.
  JsonObject World();

  /// The same device is the same player again, also after the realm was started anew.
  Player& OfDevice(std::string_view identity, std::string_view language = {}) {
    return Get(identity, newPlayer_, language);
  }
  /// The device is this player's from now on. Who played there before gets the place that this one had.
  void Move(std::string_view device, const Player& to);
  /// The device's player begins anew with the next launch.
  void Forget(Player& player);
  /// Null when there is no such player.
  std::shared_ptr<Player> Find(const QxGukey& id) const;
  std::shared_ptr<Player> Find(std::string_view id) const;
  /// The made-up ones, always the same in the same order.
  const std::vector<Player*>& Inhabitants() const { return inhabitants_; }

  auto begin() const { return players_.begin(); }
  auto end() const { return players_.end(); }

  DateTime began = Now();  ///< since when the realm has been there
  Guilds guilds;
  Scores scores;
  std::map<std::string, std::vector<QxAccount_Perk>> warBoosts;  ///< that guilds have bought, by their keys
  std::tuple<std::shared_ptr<GuildWars<FirstWar>>, std::shared_ptr<GuildWars<SecondWar>>> wars;  ///< from the start on
  Announcement announcement;

  void Keep(const auto& keep) {
    keep("began", began), keep("guilds", guilds), keep("scores", scores), keep("warBoosts", warBoosts);
    FeatureData::Keep(keep);
  }

 private:
  Player& Get(std::string_view identity, const NewPlayer& start, std::string_view language = {});
  std::shared_ptr<Player> Make(const QxGukey& id);

  Loop& loop_;
  const Content& content_;
  NewPlayer newPlayer_;
  std::map<std::string, std::shared_ptr<Player>, std::less<>> players_;  // by device
  std::vector<Player*> inhabitants_;
};

}  // namespace corvane::realm
