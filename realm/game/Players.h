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

/// All players of this realm: the simulated inhabitants and the players of clients. Only for the realm's thread.
class Players : public FeatureData {
 public:
  /// Continues with `world`, the saved world of the last run, if it is given.
  Players(Loop& loop, const Content& content, NewPlayer newPlayer, const JsonObject& world = {});
  /// Returns the world to be saved.
  JsonObject World();

  /// Returns the player of this device, or creates one. The same device always has the same player, even after a
  /// restart.
  Player& OfDevice(std::string_view identity, std::string_view language = {}) {
    return Get(identity, newPlayer_, language);
  }
  /// Links the device with this player. The player who was linked with it gets the device of the other.
  void Move(std::string_view device, const Player& to);
  /// The player's device starts with a new account at the next launch.
  void Forget(Player& player);
  /// Returns null if the player does not exist.
  std::shared_ptr<Player> Find(const QxGukey& id) const;
  std::shared_ptr<Player> Find(std::string_view id) const;
  /// Returns the simulated players, always in the same order.
  const std::vector<Player*>& Inhabitants() const { return inhabitants_; }

  auto begin() const { return players_.begin(); }
  auto end() const { return players_.end(); }

  DateTime began = Now();  ///< start of this world
  Guilds guilds;
  Scores scores;
  std::map<std::string, std::vector<QxAccount_Perk>> warBoosts;  ///< boosts bought by guilds, by guild key
  /// Set during the whole life of the realm.
  std::tuple<std::shared_ptr<GuildWars<FirstWar>>, std::shared_ptr<GuildWars<SecondWar>>> wars;
  /// Saves the world at once, for changes that must not be lost.
  std::function<void()> saveNow = [] {};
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
