#pragma once

#include <string>
#include <vector>

#include "foundation/QxGukey.h"
#include "protocol/account.h"
#include "protocol/voucher.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {

class Player;

/// An item in the player's inbox.
struct Voucher {
  QxItem_VoucherItem record;
  Reward contents;            ///< for boosts: the bonus and its duration in minutes
  std::string waitsFor = {};  ///< the festival during which it can be opened
};
struct Vouchers : std::vector<Voucher> {};

// Time in the inbox.
constexpr TimeSpan purchasesStay = TimeSpan::FromDays(3650), lettersStay = TimeSpan::FromDays(30);

/// Gives the contents to the player and returns their key.
QxGukey OpenVoucher(Player& player, const Voucher& voucher);

/// `subject` is a text key.
void SendVoucher(Player& player, const Reward& thing, const std::string& subject, const std::string& offerTitle = {});
/// Adds to an unopened voucher with the same subject and currency, or sends a new one. For rewards that come so often
/// that they would fill the inbox.
void AddToVoucher(Player& player, const Reward& amount, const std::string& subject);
/// Sends a friend's daily gift.
void SendFriendGift(Player& player, const Player& from);
/// Starts a temporary bonus. `part` is its size. A second one extends the time.
void BeginBoost(Player& player, QxAccount_PerkType type, std::int32_t minutes, float part);
/// Sends a boost that starts when it is opened.
void SendBoost(Player& player, QxAccount_PerkType type, std::int32_t minutes, const std::string& subject);

}  // namespace corvane::realm
