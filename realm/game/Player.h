#pragma once

#include <any>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "foundation/Clock.h"
#include "foundation/QxGukey.h"
#include "protocol/account.h"
#include "protocol/building.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "protocol/worldmap.h"

namespace corvane::realm {

class Link;
class Loop;

/// A player's account as the realm keeps it, and the way to the player's client. On the realm's loop only.
class Player : public std::enable_shared_from_this<Player> {
 public:
  Player(Loop& loop, QxGukey id) : id(id), loop_(loop) {}

  const QxGukey id;
  std::string accessToken;  ///< of the last launch
  DateTime created = Clock::UtcNow();

  QxAccount_AccountLoginData account;
  std::map<std::string, std::int64_t> currencies;
  std::vector<QxItem_HeroItem> heroes;
  std::vector<QxItem_EquipmentItem> equipment;
  std::vector<QxItem_JewelItem> jewels;
  std::vector<QxItem_BuildingItem> buildings;
  std::vector<QxTeam_TeamData> teams;
  std::vector<QxAccount_Perk> perks;
  std::map<std::string, double> rates;  ///< perks, and the game's tunables that the realm has to know, by name
  QxWorldMap_WorldMap map;

  /// The player comes (again), with this device.
  void BeginSession(std::vector<QxLogin_ClientInfo> device);
  bool Online() const { return !link_.expired(); }

  /// Throws KeyError for a name that is not among the rates.
  double RateOf(const std::string& name) const;

  /// The key of the next new thing. The same things have the same keys when the realm was started anew.
  QxGukey NewKey() { return {id.c0 ^ id.c1, ++keys_}; }

  /// What one domain keeps of the player, made when first asked for.
  template <class T>
  T& Of() {
    std::any& kept = more_[typeid(T)];
    if (!kept.has_value()) kept = T();
    return std::any_cast<T&>(kept);
  }

  /// Sends a message unasked. Nothing happens while the player is away.
  void Push(const QxNetMessageBase& message);
  /// Does something for the player later, in the time of the game's clock.
  void After(double seconds, std::function<void(Player&)> action);

  /// Adds to a balance or takes from it, and tells the client. False, and nothing done, when there is too little.
  bool Pay(std::string_view currency, std::int64_t amount);
  void Earn(std::string_view currency, std::int64_t amount) { Pay(currency, -amount); }
  QxCurrency_Data Balances() const;

 private:
  friend class GameServer;
  Loop& loop_;
  std::weak_ptr<Link> link_;
  std::uint64_t keys_ = 0;
  std::vector<QxLogin_ClientInfo> device_;
  DateTime sessionStart_;
  std::map<std::type_index, std::any> more_;
};

/// All who ever came to this realm.
class Players {
 public:
  explicit Players(Loop& loop) : loop_(loop) {}

  /// Gives a new player what everybody begins with.
  std::function<void(Player&)> equip;

  /// The same device is the same player again, also after the realm was started anew.
  Player& OfDevice(std::string_view identity);
  /// Null when there is no such player.
  std::shared_ptr<Player> Find(const QxGukey& id) const;
  auto begin() const { return players_.begin(); }
  auto end() const { return players_.end(); }

 private:
  Loop& loop_;
  std::map<std::string, std::shared_ptr<Player>, std::less<>> players_;  // by device
};

}  // namespace corvane::realm
