#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/DateTime.h"
#include "protocol/currency.h"
#include "protocol/store.h"

namespace corvane {
class GameData;
}

namespace corvane::realm {

class Player;

/// Something sold for currencies of the game. Evolutions, fusions and storage are offers, too, but only their price is
/// used.
struct Offer {
  std::string id;
  std::string category;  ///< category in the shop; empty if sold elsewhere
  std::vector<QxCurrency_Pair> price;
  /// Rewards in the format of ReadRewards, or a random one of a group: "@group_basic", "@artifact".
  std::string brings;
  std::int32_t maxRedeems = 0;                      ///< how often a player can buy it in a period; 0 for no limit
  std::vector<QxCurrency_Pair> originalPrice = {};  ///< price before a discount
  std::int32_t guildXp = 0;                         ///< experience for the guild, for guild gifts
  std::string iapProductID = {};                    ///< product in the phone's store, for offers that cost real money
  // When the number of purchases is reset, if ever: every day or week, or after some hours.
  QxStore_OfferRefreshType refreshType{};
  std::int32_t hours = 0;
  std::int32_t guildLevel = 0;  ///< sold only to members of guilds with at least this level
  bool hasPicture = false;      ///< has its own picture, "offer_marks_large"; others show their first reward
};

/// Returns all offers in the order of the shop.
std::vector<Offer> OffersOf(const GameData& data);
/// Throws Refusal if the offer does not exist.
Offer FindOffer(const GameData& data, const std::string& id);

/// Number of purchases of limited offers.
struct Redeems : std::map<std::string, std::int32_t> {};
/// Returns the number of purchases in the current period.
std::int32_t& RedeemsOf(Player& player, const Offer& offer);
DateTime NextDay(const GameData& data);
/// Returns the end of the current period, or an unset date if there is none.
DateTime EndOfPeriod(const GameData& data, const Offer& offer);
/// Charges the price. Throws Refusal without charging anything if the player cannot pay or has reached the limit.
void Redeem(Player& player, const Offer& offer, std::int32_t count = 1);

}  // namespace corvane::realm
