#pragma once

#include <string>
#include <vector>

#include "foundation/QxGukey.h"
#include "protocol/account.h"
#include "protocol/voucher.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {

class Player;

/// Something that waits in the player's inbox.
struct Voucher {
  QxItem_VoucherItem record;
  Reward contents;            ///< of a boost: the bonus and its minutes
  std::string waitsFor = {};  ///< the festival in which it can be opened
};
struct Vouchers : std::vector<Voucher> {};

/// Gives the player the contents and returns their key.
QxGukey OpenVoucher(Player& player, const Voucher& voucher);

/// The subject is the key of a text.
void SendVoucher(Player& player, const Reward& thing, const std::string& subject, const std::string& offerTitle = {});
/// A friend's gift of the day.
void SendFriendGift(Player& player, const Player& from);
/// A bonus of that part for some time; a second one lasts longer.
void BeginBoost(Player& player, QxAccount_PerkType type, std::int32_t minutes, float part);
/// One that begins when it is opened.
void SendBoost(Player& player, QxAccount_PerkType type, std::int32_t minutes, const std::string& subject);

}  // namespace corvane::realm
