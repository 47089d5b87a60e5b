#include "realm/game/Vouchers.h"

#include <algorithm>

#include "foundation/Clock.h"
#include "foundation/Json.h"
#include "foundation/TimeTools.h"
#include "protocol/EnumNames.h"
#include "protocol/MessageJson.h"
#include "protocol/hero.h"
#include "protocol/reward.h"
#include "realm/game/Player.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

using Type = QxVoucher_VoucherType;

constexpr const char* airship = "airshipItem";  // not in any table of items

/// Tells the player about a new or changed voucher. Its time in the inbox begins now, or at the player's next login.
void Tell(Player& player, QxItem_VoucherItem& record) {
  const bool isBought = !record.offerDisplayID.empty();
  record.expirationTime = Now() + (isBought || !player.Online() ? purchasesStay : lettersStay);
  QxVoucher_UpdateMessage news;
  news.voucher = record;
  player.Push(news);
}

void Send(Player& player, QxItem_VoucherItem record, Reward contents) {
  record.type = QxItem_InventoryType::Voucher;
  record.uniqueID = player.NewKey();
  Tell(player, record);
  player.Of<Vouchers>().push_back({std::move(record), std::move(contents)});
}

std::string WriteCurrency(const Reward& amount) {
  JsonObject currency;
  currency.Put("currencyKey", amount.key);
  currency.Put("quantity", amount.quantity);
  return currency.ToJson();
}

}  // namespace

void SendVoucher(Player& player, const Reward& thing, const std::string& subject, const std::string& offerTitle) {
  QxItem_VoucherItem voucher;
  voucher.subjectStringID = subject;
  voucher.offerDisplayID = offerTitle;
  voucher.voucherType = Type::Item;
  if (thing.key == airship) {
    QxItem_AirshipItem item;
    item.type = QxItem_InventoryType::Airship;
    voucher.serializedItemJSON = WriteRecord(item).ToJson();
    voucher.iconName = thing.key;
    return Send(player, voucher, thing);
  }
  const QxReward_RewardDefinition contents = Describe(player.Data(), {thing});
  if (!contents.heroRewards.empty()) {
    voucher.itemQuantity = static_cast<std::int32_t>(contents.heroRewards.size());
    voucher.serializedItemJSON = WriteRecord(contents.heroRewards[0]).ToJson();
  } else if (!contents.equipmentRewards.empty()) {
    voucher.itemQuantity = static_cast<std::int32_t>(contents.equipmentRewards.size());
    voucher.serializedItemJSON = WriteRecord(contents.equipmentRewards[0]).ToJson();
  } else if (!contents.jewelRewards.empty()) {
    voucher.itemQuantity = static_cast<std::int32_t>(contents.jewelRewards.size());
    voucher.serializedItemJSON = WriteRecord(contents.jewelRewards[0]).ToJson();
  } else {
    voucher.voucherType = Type::Currency;
    voucher.serializedItemJSON = WriteCurrency(thing);
  }
  Send(player, voucher, thing);
}

void AddToVoucher(Player& player, const Reward& amount, const std::string& subject) {
  auto& vouchers = player.Of<Vouchers>();
  const auto waiting = std::ranges::find_if(vouchers, [&](const Voucher& its) {
    return its.record.subjectStringID == subject && its.record.voucherType == Type::Currency &&
           its.contents.key == amount.key && its.record.expirationTime > Now();
  });
  if (waiting == vouchers.end()) return SendVoucher(player, amount, subject);
  waiting->contents.quantity += amount.quantity;
  waiting->record.serializedItemJSON = WriteCurrency(waiting->contents);
  Tell(player, waiting->record);
}

void SendFriendGift(Player& player, const Player& from) {
  QxItem_VoucherItem voucher;
  voucher.voucherType = Type::FriendGift;
  voucher.subjectStringID = "voucher_subject_friend";
  voucher.iconName = "icon_shard_friends_currency";
  voucher.senderAccountGukey = from.id;
  voucher.senderAccountName = from.account.accountName;
  voucher.serializedItemJSON = R"({"currencyKey":"shard_friends_currency","quantity":1})";
  Send(player, voucher, {"shard_friends_currency"});
}

void BeginBoost(Player& player, QxAccount_PerkType type, std::int32_t minutes, float part) {
  auto kept = std::ranges::find(player.perks, type, &QxAccount_Perk::perkType);
  if (kept == player.perks.end()) {
    kept = player.perks.emplace(kept);
    kept->perkType = type;
  }
  const std::string source = "voucher perk " + std::string(convertToString(type));
  auto mod = std::ranges::find(kept->mods, source, &QxAccount_PerkMod::source);
  if (mod == kept->mods.end()) mod = kept->mods.emplace(mod);
  mod->source = source;
  mod->data = part;
  mod->expires = std::max(mod->expires, std::int64_t{1000} * TimeTools::GetUnixTimeStampUTCSeconds(Now())) +
                 std::int64_t{60'000} * minutes;
  QxAccount_PerksMessage news;
  news.perks = player.perks;
  player.Push(news);
}

void SendBoost(Player& player, QxAccount_PerkType type, std::int32_t minutes, const std::string& subject) {
  QxItem_VoucherItem voucher;
  voucher.subjectStringID = subject;
  voucher.voucherType = Type::SpecialPerk;
  JsonObject perk;
  perk.Put("perkType", convertToString(type));
  perk.Put("durationInMinutes", minutes);
  voucher.serializedItemJSON = perk.ToJson();
  Send(player, voucher, {std::string(convertToString(type)), minutes});
}

QxGukey OpenVoucher(Player& player, const Voucher& voucher) {
  const Reward& thing = voucher.contents;
  if (thing.key == airship) return player.Add(QxItem_AirshipItem()).uniqueID;
  if (voucher.record.voucherType == Type::SpecialPerk) {
    BeginBoost(player, convertToEnum<QxAccount_PerkType>(thing.key), thing.quantity, 0.5f);
    return player.NewKey();
  }
  const QxReward_RewardDefinition given = Grant(player, {thing});
  return !given.heroRewards.empty()        ? given.heroRewards[0].uniqueID
         : !given.equipmentRewards.empty() ? given.equipmentRewards[0].uniqueID
         : !given.jewelRewards.empty()     ? given.jewelRewards[0].uniqueID
                                           : player.NewKey();
}

}  // namespace corvane::realm
