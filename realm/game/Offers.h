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

/// Something that is sold for currency of the game. What the game's tables name are offers too: evolutions, fusions and
/// more room, whose price is all that counts.
struct Offer {
  std::string id;
  std::string category;  ///< in the shop; empty: sold elsewhere
  std::vector<QxCurrency_Pair> price;
  std::string brings;           ///< as ReadRewards reads it, or one of a group: "@group_basic", "@artifact"
  std::int32_t maxRedeems = 0;  ///< how often one player may have it; 0: as often as they like
  std::vector<QxCurrency_Pair> originalPrice = {};  ///< of one that is cheaper now
  std::int32_t guildXp = 0;                         ///< of a gift to the guild
  std::string iapProductID = {};                    ///< in the phone's store, for what costs real money
  // When the count starts over, if ever: every day or week, or after so many hours.
  QxStore_OfferRefreshType refreshType{};
  std::int32_t hours = 0;
  std::int32_t guildLevel = 0;  ///< sold only to members of guilds of at least this level
  bool hasPicture = false;      ///< of its own, "offer_marks_large"; others show the first thing that they bring
};

/// All there are, in the order in which the shop shows them.
std::vector<Offer> OffersOf(const GameData& data);
/// Throws Refusal when there is no such offer.
Offer FindOffer(const GameData& data, const std::string& id);

/// How often the player had those that are limited.
struct Redeems : std::map<std::string, std::int32_t> {};
/// Those that count now.
std::int32_t& RedeemsOf(Player& player, const Offer& offer);
DateTime NextDay(const GameData& data);
/// When the count starts over; unset: never.
DateTime EndOfPeriod(const GameData& data, const Offer& offer);
/// Takes the price. Throws Refusal, and nothing is taken, when the player cannot pay or had it too often.
void Redeem(Player& player, const Offer& offer, std::int32_t count = 1);

}  // namespace corvane::realm
