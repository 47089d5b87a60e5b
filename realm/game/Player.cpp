#include "realm/game/Player.h"

#include <algorithm>

#include "foundation/TimeTools.h"
#include "protocol/MessageJson.h"
#include "protocol/building.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "protocol/inventory.h"
#include "realm/game/BorrowedHeroes.h"
#include "realm/game/Collection.h"
#include "realm/game/Link.h"
#include "realm/web/Loop.h"

namespace corvane::realm {
namespace {

template <class Item>
Item& Find(std::vector<Item>& items, const QxGukey& key) {
  const auto item = std::ranges::find(items, key, &Item::uniqueID);
  if (item == items.end()) throw Refusal("item_is_gone");
  return *item;
}

}  // namespace

Player::Player(Loop& loop, const Content& content, QxGukey id) : id(id), content(content), loop_(loop) {}
Player::~Player() = default;

void Player::BeginSession(std::vector<QxLogin_ClientInfo> device, DateTime when) {
  account.lastClientInfo = std::exchange(device_, std::move(device));
  account.previousLastSessionStartDate = std::exchange(sessionStart_, when);
}

QxAccount_PlayerSummary Player::Summary() const {
  QxAccount_PlayerSummary summary;
  summary.playerID = id.ToString();
  summary.accountName = account.accountName;
  summary.accountXP = account.accountXp;
  summary.accountEmblemID = account.accountEmblemID;
  summary.vipXP = account.accountVIPXp;
  summary.trophyCount = static_cast<std::int32_t>(Balance("trophy"));
  summary.lastSessionStartDate = sessionStart_.IsSet() ? sessionStart_ : created;
  if (!guild.IsEmpty()) summary.lastGuildID = guild.ToString();
  for (const QxItem_HeroItem* hero : ArenaTeam()) {
    auto& member = summary.lastArenaTeam.emplace_back();
    member.heroKey = hero->heroKey;
    member.stars = hero->stars;
    member.isAscended = hero->isAscended;
    member.rank = hero->rank;
    member.xp = hero->xp;
  }
  if (const auto lent = TeamOf({Of<LentHero>().id}); !lent.empty())
    summary.representativeHeroID = lent.front()->uniqueID.ToString();
  return summary;
}

std::vector<const QxItem_HeroItem*> Player::TeamOf(const std::vector<QxGukey>& chosen) const {
  constexpr std::size_t most = 5;
  std::vector<const QxItem_HeroItem*> team;
  for (const QxGukey& id : chosen)
    for (const QxItem_HeroItem& hero : heroes)
      if (hero.uniqueID == id && team.size() < most && std::ranges::count(team, &hero) == 0) team.push_back(&hero);
  if (!team.empty()) return team;
  for (const QxItem_HeroItem& hero : heroes) {
    const HeroData* kind = Data().heroData.Find(hero.heroKey);
    const bool canFight = hero.isActive && kind && kind->heroType != HeroType::material;
    if (canFight && team.size() < most) team.push_back(&hero);
  }
  return team;
}

QxItem_PlatformHeroItem Player::Shown(const QxItem_HeroItem& hero) const {
  QxItem_PlatformHeroItem shown;
  static_cast<QxItem_InventoryItem&>(shown) = hero;
  shown.hero = hero;
  for (const QxItem_EquipmentItem& piece : equipment) {
    if (piece.equippedHeroID != hero.uniqueID) continue;
    QxItem_PlatformEquipmentItem& worn = shown.equippedEquipment.emplace_back();
    static_cast<QxItem_InventoryItem&>(worn) = piece;
    worn.equipment = piece;
    for (const QxItem_JewelItem& jewel : jewels)
      if (jewel.equippedEquipmentID == piece.uniqueID) worn.equippedJewels.push_back(jewel);
  }
  return shown;
}

double Player::Perk(QxAccount_PerkType type) const {
  double sum = 0;
  const std::int64_t now = std::int64_t{1000} * TimeTools::GetUnixTimeStampUTCSeconds(Now());
  for (const QxAccount_Perk& perk : perks)
    if (perk.perkType == type)
      for (const QxAccount_PerkMod& mod : perk.mods)
        if (mod.expires == 0 || now < mod.expires) sum += mod.data;
  return sum;
}

std::size_t Player::Draw(std::size_t count) {
  const QxGukey key = NewKey();
  std::uint64_t lot = key.c0 + key.c1 * 0x9E3779B97F4A7C15;
  lot = (lot ^ lot >> 30) * 0xBF58476D1CE4E5B9;
  lot = (lot ^ lot >> 27) * 0x94D049BB133111EB;
  return (lot ^ lot >> 31) % count;
}

void Player::Push(const QxNetMessageBase& message) {
  const auto link = link_.lock();
  if (!link) return;
  std::vector<std::uint8_t> frame;
  WriteFrame(message, frame);
  link->Send(frame);
}

void Player::After(double seconds, std::function<void(Player&)> action) {
  loop_.After(seconds, [weak = weak_from_this(), action = std::move(action)] {
    if (const auto self = weak.lock()) action(*self);
  });
}

void Player::Pay(const std::vector<QxCurrency_Pair>& price) {
  std::map<std::string, std::int64_t> sums;
  for (const QxCurrency_Pair& pair : price) sums[pair.currencyKey] += pair.currencyAmount;
  for (const auto& [currency, amount] : sums)
    if (amount > 0 && Balance(currency) < amount) throw Refusal("store_insufficient_currency");
  for (const auto& [currency, amount] : sums) currencies[currency] -= amount;
  QxAccount_CurrencyUpdateMessage update;
  update.accountCurrencyData = Balances();
  Push(update);
  if (onPaid)
    for (const auto& [currency, amount] : sums) onPaid(currency, amount);
}

void Player::Pay(const std::string& currency, std::int64_t amount) {
  QxCurrency_Pair pair;
  pair.currencyKey = currency;
  pair.currencyAmount = amount;
  Pay({pair});
}

std::int64_t Player::Balance(std::string_view currency) const {
  const auto balance = currencies.find(currency);
  return balance == currencies.end() ? 0 : balance->second;
}

QxCurrency_Data Player::Balances() const {
  QxCurrency_Data data;
  for (const auto& [key, amount] : currencies) {
    QxCurrency_Pair& pair = data.currencyPairs.emplace_back();
    pair.currencyKey = key;
    pair.currencyAmount = amount;
  }
  return data;
}

QxItem_HeroItem& Player::Hero(const QxGukey& key) { return Find(heroes, key); }
QxItem_EquipmentItem& Player::Equipment(const QxGukey& key) { return Find(equipment, key); }
QxItem_JewelItem& Player::Jewel(const QxGukey& key) { return Find(jewels, key); }

void Player::Changed(const QxItem_HeroItem& hero) {
  QxHero_UpdateMessage update;
  update.hero = hero;
  Push(update);
}
void Player::Changed(const QxItem_EquipmentItem& piece) {
  QxEquipment_UpdateMessage update;
  update.updatedEquipment = piece;
  Push(update);
}
void Player::Changed(const QxItem_JewelItem& jewel) {
  QxEquipment_JewelUpdateMessage update;
  update.updatedJewel = jewel;
  Push(update);
}

void Player::Added(const QxItem_InventoryItem& item) {
  if (!Online()) return;
  QxItem_AddMessage added;
  added.itemJson = WriteRecord(item).ToJson();
  Push(added);
}

template <class Item>
Item& Player::AddTo(std::vector<Item>& items, Item item, QxItem_InventoryType type) {
  item.type = type;
  item.uniqueID = NewKey();
  item.quantity = 1;
  Added(item);
  return items.emplace_back(std::move(item));
}

QxItem_HeroItem& Player::Add(QxItem_HeroItem hero) {
  hero.ownerGukey = id;
  Of<Collection>().Add(Data(), hero);
  return AddTo(heroes, std::move(hero), QxItem_InventoryType::Hero);
}
QxItem_EquipmentItem& Player::Add(QxItem_EquipmentItem piece) {
  return AddTo(equipment, std::move(piece), QxItem_InventoryType::Equipment);
}
QxItem_JewelItem& Player::Add(QxItem_JewelItem jewel) {
  return AddTo(jewels, std::move(jewel), QxItem_InventoryType::Jewel);
}
QxItem_AirshipItem& Player::Add(QxItem_AirshipItem airship) {
  return AddTo(account.airships, std::move(airship), QxItem_InventoryType::Airship);
}

void Player::Remove(std::vector<QxGukey> keys) {
  for (QxItem_EquipmentItem& piece : equipment) {
    if (std::ranges::count(keys, piece.uniqueID) > 0) {
      for (const QxEquipment_JewelSlot& socket : piece.jewelSlots) keys.push_back(socket.jewelID);
    } else if (std::ranges::count(keys, piece.equippedHeroID) > 0 && !piece.equippedHeroID.IsEmpty()) {
      piece.equippedHeroID = {};
      // The client may not have loaded the equipment of a hero from the reserve. It ignores items that it knows.
      for (const QxItem_JewelItem& jewel : jewels)
        if (jewel.equippedEquipmentID == piece.uniqueID) Added(jewel);
      Added(piece);
      Changed(piece);
    }
  }
  const auto gone = [&](const auto& item) { return std::ranges::count(keys, item.uniqueID) > 0; };
  for (const QxItem_HeroItem& hero : heroes) {
    if (!gone(hero)) continue;
    QxHero_RemovedMessage removed;
    removed.uniqueID = hero.uniqueID;
    Push(removed);
  }
  QxEquipment_ItemsRemovedMessage removed;
  for (const QxItem_EquipmentItem& piece : equipment)
    if (gone(piece)) removed.itemIDs.push_back(piece.uniqueID);
  for (const QxItem_JewelItem& jewel : jewels)
    if (gone(jewel)) removed.itemIDs.push_back(jewel.uniqueID);
  if (!removed.itemIDs.empty()) Push(removed);
  std::erase_if(heroes, gone);
  std::erase_if(equipment, gone);
  std::erase_if(jewels, gone);
  for (QxTeam_TeamData& team : teams)
    std::erase_if(team.heroes, [&](const QxGukey& hero) { return std::ranges::count(keys, hero) > 0; });
}

}  // namespace corvane::realm
