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
class QxItem_InventoryItem;
class QxItem_JewelItem;
class QxItem_PlatformHeroItem;
class QxTeam_TeamData;
}  // namespace corvane

namespace corvane::realm {

class Link;
class Loop;

/// Thrown to refuse a request. The message is the key of a text for the player.
class Refusal : public Error {
 public:
  using Error::Error;
};

/// A player's account in the realm and the connection to the client. Only for the realm's thread.
class Player : public FeatureData, public std::enable_shared_from_this<Player> {
 public:
  Player(Loop& loop, const Content& content, QxGukey id);
  ~Player();

  const QxGukey id;
  const Content& content;
  const GameData& Data() const { return content.Data(); }

  std::string accessToken;   ///< of the last launch
  std::string chatPassword;  ///< set by the first launch
  std::string email;         ///< for account recovery; empty if not registered
  DateTime created = Now();

  QxAccount_AccountLoginData account;
  std::map<std::string, std::int64_t, std::less<>> currencies;
  std::vector<QxItem_HeroItem> heroes;
  std::vector<QxItem_EquipmentItem> equipment;
  std::vector<QxItem_JewelItem> jewels;
  std::vector<QxItem_BuildingItem> buildings;
  std::vector<QxTeam_TeamData> teams;
  std::vector<QxAccount_Perk> perks;
  std::int32_t capacity = 0;                          ///< storage steps that the player had from the start
  std::map<std::string, std::int32_t> storageLevels;  ///< bought steps, by kind of storage
  QxGukey guild;                                      ///< zero if the player has no guild
  QxWorldMap_WorldMap map;
  std::vector<QxGukey> arenaTeam;  ///< the team of the last arena battle

  /// Called when the player logs in from this device.
  void BeginSession(std::vector<QxLogin_ClientInfo> device, DateTime when = Now());
  bool Online() const { return !link_.expired(); }

  /// Returns what other players see of this one.
  QxAccount_PlayerSummary Summary() const;
  /// Returns the heroes of a team who are left, or the first five who can fight if there is none.
  std::vector<const QxItem_HeroItem*> TeamOf(const std::vector<QxGukey>& chosen) const;
  /// Returns the team of the last arena battle.
  std::vector<const QxItem_HeroItem*> ArenaTeam() const { return TeamOf(arenaTeam); }
  /// Returns the hero with all equipment, as other players see it.
  QxItem_PlatformHeroItem Shown(const QxItem_HeroItem& hero) const;

  /// Returns the sum of a bonus, or 0.
  double Perk(QxAccount_PerkType type) const;

  /// Returns the key for a new item. After a restart without a saved world, the same items get the same keys.
  QxGukey NewKey() { return {id.c0 ^ id.c1, ++keys_}; }
  /// Returns a random number below `count`. The sequence depends on the player and is repeatable.
  std::size_t Draw(std::size_t count);

  /// Sends a push message. Does nothing if the player is offline.
  void Push(const QxNetMessageBase& message);
  /// Calls `action` after a time in seconds of the game's clock.
  void After(double seconds, std::function<void(Player&)> action);

  // --- possessions; the client is informed of every change before the answer ---
  /// Throws Refusal without charging anything if the player cannot pay everything.
  void Pay(const std::vector<QxCurrency_Pair>& price);
  void Pay(const std::string& currency, std::int64_t amount);
  /// Called for every amount that was paid. Earned amounts are negative.
  std::function<void(const std::string& currency, std::int64_t amount)> onPaid;
  void Earn(const std::string& currency, std::int64_t amount) { Pay(currency, -amount); }
  std::int64_t Balance(std::string_view currency) const;
  QxCurrency_Data Balances() const;

  /// These return the player's item with this key, or throw Refusal.
  QxItem_HeroItem& Hero(const QxGukey& key);
  QxItem_EquipmentItem& Equipment(const QxGukey& key);
  QxItem_JewelItem& Jewel(const QxGukey& key);
  void Changed(const QxItem_HeroItem& hero);
  void Changed(const QxItem_EquipmentItem& piece);
  void Changed(const QxItem_JewelItem& jewel);
  /// These give the item its key and owner.
  QxItem_HeroItem& Add(QxItem_HeroItem hero);
  QxItem_EquipmentItem& Add(QxItem_EquipmentItem piece);
  QxItem_JewelItem& Add(QxItem_JewelItem jewel);
  QxItem_AirshipItem& Add(QxItem_AirshipItem airship);
  /// Removes items of any kind. Equipment is removed with its jewels. Removed heroes leave their equipment.
  void Remove(std::vector<QxGukey> keys);

  /// Lists what is saved.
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
  void Added(const QxItem_InventoryItem& item);
  template <class Item>
  Item& AddTo(std::vector<Item>& items, Item item, QxItem_InventoryType type);

  Loop& loop_;
  std::weak_ptr<Link> link_;
  std::uint64_t keys_ = 0;
  std::vector<QxLogin_ClientInfo> device_;
  DateTime sessionStart_;
};

}  // namespace corvane::realm
