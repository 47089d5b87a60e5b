#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Clock.h"
#include "foundation/Errors.h"
#include "foundation/QxGukey.h"
#include "protocol/account.h"
#include "protocol/worldmap.h"
#include "realm/game/Content.h"
#include "realm/game/FeatureData.h"
#include "realm/game/Now.h"

namespace corvane {
class QxItem_BuildingItem;
class QxItem_EquipmentItem;
class QxItem_HeroItem;
class QxItem_JewelItem;
class QxItem_PlatformHeroItem;
class QxTeam_TeamData;
}  // namespace corvane

namespace corvane::realm {

class Link;
class Loop;

/// What is asked cannot be granted. The message is the key of a text that tells the player why.
class Refusal : public Error {
 public:
  using Error::Error;
};

/// A player's account as the realm keeps it, and the way to the player's client. On the realm's loop only.
class Player : public FeatureData, public std::enable_shared_from_this<Player> {
 public:
  Player(Loop& loop, const Content& content, QxGukey id);
  ~Player();

  const QxGukey id;
  const Content& content;
  const GameData& Data() const { return content.Data(); }

  std::string accessToken;   ///< of the last launch
  std::string chatPassword;  ///< from the first launch on
  std::string email;         ///< by which the account can be found again; empty: not registered
  DateTime created = Now();

  QxAccount_AccountLoginData account;
  std::map<std::string, std::int64_t, std::less<>> currencies;
  std::vector<QxItem_HeroItem> heroes;
  std::vector<QxItem_EquipmentItem> equipment;
  std::vector<QxItem_JewelItem> jewels;
  std::vector<QxItem_BuildingItem> buildings;
  std::vector<QxTeam_TeamData> teams;
  std::vector<QxAccount_Perk> perks;
  std::int32_t capacity = 0;                          ///< steps by which every storage was larger from the start
  std::map<std::string, std::int32_t> storageLevels;  ///< further steps, by kind of storage
  QxGukey guild;                                      ///< zero: none
  QxWorldMap_WorldMap map;
  std::vector<QxGukey> arenaTeam;  ///< as it was sent there last

  /// The player comes (again), with this device.
  void BeginSession(std::vector<QxLogin_ClientInfo> device);
  bool Online() const { return !link_.expired(); }

  /// What others see of the player, and of a hero with all it wears.
  QxAccount_PlayerSummary Summary() const;
  /// Who fought last in the arena, or the first five. Never more.
  std::vector<const QxItem_HeroItem*> ArenaTeam() const;
  QxItem_PlatformHeroItem Shown(const QxItem_HeroItem& hero) const;

  /// The sum of a bonus; 0 without it.
  double Perk(QxAccount_PerkType type) const;

  /// The key of the next new thing. The same things have the same keys when the realm was started anew.
  QxGukey NewKey() { return {id.c0 ^ id.c1, ++keys_}; }
  /// A lot drawn for the player, below `count`. Others draw other lots, but the same again in a realm started anew.
  std::size_t Draw(std::size_t count);

  /// Sends a message unasked. Nothing happens while the player is away.
  void Push(const QxNetMessageBase& message);
  /// Does something for the player later, in the time of the game's clock.
  void After(double seconds, std::function<void(Player&)> action);

  // --- what the player owns: every change is told to the client, ahead of the answer ---
  /// Throws Refusal, and nothing is taken, when there is too little of anything.
  void Pay(const std::vector<QxCurrency_Pair>& price);
  void Pay(const std::string& currency, std::int64_t amount);
  /// Told of every amount; below 0 of what was earned.
  std::function<void(const std::string& currency, std::int64_t amount)> onPaid;
  void Earn(const std::string& currency, std::int64_t amount) { Pay(currency, -amount); }
  std::int64_t Balance(std::string_view currency) const;
  QxCurrency_Data Balances() const;

  /// The player's own thing of that key; throws Refusal when there is none.
  QxItem_HeroItem& Hero(const QxGukey& key);
  QxItem_EquipmentItem& Equipment(const QxGukey& key);
  QxItem_JewelItem& Jewel(const QxGukey& key);
  void Changed(const QxItem_HeroItem& hero);
  void Changed(const QxItem_EquipmentItem& piece);
  void Changed(const QxItem_JewelItem& jewel);
  /// Gives the thing its key and its owner.
  QxItem_HeroItem& Add(QxItem_HeroItem hero);
  QxItem_EquipmentItem& Add(QxItem_EquipmentItem piece);
  QxItem_JewelItem& Add(QxItem_JewelItem jewel);
  QxItem_AirshipItem& Add(QxItem_AirshipItem airship);
  /// Things of any kind, pieces with their jewels. Who is gone leaves behind what it wore.
  void Remove(std::vector<QxGukey> keys);

  /// For the next run of the realm.
  void Keep(const auto& keep) {
    keep("accessToken", accessToken), keep("chatPassword", chatPassword), keep("email", email);
    keep("created", created), keep("account", account), keep("currencies", currencies);
    keep("heroes", heroes), keep("equipment", equipment), keep("jewels", jewels), keep("buildings", buildings);
    keep("teams", teams), keep("perks", perks), keep("capacity", capacity), keep("storageLevels", storageLevels);
    keep("guild", guild), keep("map", map), keep("arenaTeam", arenaTeam);
    keep("keys", keys_), keep("device", device_), keep("sessionStart", sessionStart_);
    FeatureData::Keep(keep);
  }

 private:
  friend class GameServer;
  template <class Item>
  Item& AddTo(std::vector<Item>& items, Item item, QxItem_InventoryType type);

  Loop& loop_;
  std::weak_ptr<Link> link_;
  std::uint64_t keys_ = 0;
  std::vector<QxLogin_ClientInfo> device_;
  DateTime sessionStart_;
};

}  // namespace corvane::realm
