/*
 * Turns typed text into requests that award currencies, heroes, equipment, jewels, points and
 * other items. MakeItemsOptions pairs each menu title with a handler. A handler typically splits
 * the text, fills in defaults or shows the expected format, and sends its request through
 * DebugManager or directly through CommsManager. Answers arrive in callbacks, which show a dialog
 * or, for bulk requests, ignore the result. Pieces are views into the typed text, so they must not
 * outlive it; whatever goes into a callback or request is copied.
 */
#include <algorithm>
#include <filesystem>
#include <fstream>

#include "debug/DebugManager.h"
#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "gamedata/HeroLookups.h"
#include "protocol/EnumNames.h"
#include "protocol/debug.h"
#include "protocol/guild.h"
#include "protocol/pvp.h"

namespace corvane {
namespace {

constexpr std::int32_t mostHeroes = 100;  // each one needs a request
constexpr double rewardTimeout = 600;

using Pieces = std::vector<std::string_view>;

// Tells two cases apart: a piece that was not typed gives `missing`, while one that is no number
// gives 1.
std::int32_t NumberAt(const Pieces& pieces, std::size_t index, std::int32_t missing) {
  return index < pieces.size() ? DebugManager::ParseIntWithDefault(pieces[index], 1) : missing;
}
// Limits only typed values to 1 to 6: "9" gives 6 and "abc" gives 1. `missing` is returned as it
// is, so a caller can pass 0 to mean that no stars were typed.
std::int32_t StarsAt(const Pieces& pieces, std::int32_t missing) {
  return pieces.size() > 1 ? std::clamp(NumberAt(pieces, 1, 1), 1, 6) : missing;
}

// --- currencies ---

DebugOption Currency(const char* title, std::vector<std::string> keys, const char* message) {
  // The option outlives this call, so the keys are moved into it. Of the message only the pointer
  // is kept, so it must be a string literal or live as long.
  return {title, [keys = std::move(keys), message](const std::string& typed) {
            DebugManager::RequestCurrencies(typed, keys, message);
          }};
}

// Combines seven elements with three sizes into 21 keys, such as "essence_fire_small".
std::vector<std::string> AscensionMaterials() {
  std::vector<std::string> keys;
  for (const std::string element : {"noelement", "fire", "water", "nature", "light", "dark", "guild"})
    for (const char* size : {"small", "medium", "large"}) keys.push_back("essence_" + element + '_' + size);
  return keys;
}

void AddCurrency(const std::string& typed) {
  const Pieces pieces = SplitAll(typed, ' ');
  if (pieces.size() < 2) return DebugManager::Show("Invalid Input", "<amount> <currency_key>");
  // The amount is passed on as text because RequestCurrencies parses it; "abc gems" therefore asks
  // for 1. Pieces after the second are ignored.
  DebugManager::RequestCurrencies(std::string(pieces[0]), {std::string(pieces[1])}, "You were awarded {0} currency.");
}

// --- heroes ---

struct Wish {
  // Sent to the server as it is. The two members below stay on this side: the artifact needs a
  // request of its own, and the quantity is the number of times the requests are repeated.
  QxDebug_CheatHeroRequest hero;
  bool artifact = false;
  std::int32_t quantity = 1;

  // Describes the wish as it stands now, so call it after the modifiers are read and the rank is
  // limited.
  std::string Summary() const {
    const auto text = [](bool is) { return is ? "True" : "False"; };
    return "Awarded " + hero.heroKey + ": " + std::to_string(hero.stars) + "* lvl" + std::to_string(hero.level) +
           " rank" + std::to_string(hero.rank) + " max:" + text(hero.max) + " artifact:" + text(artifact) + " x" +
           std::to_string(quantity);
  }
};

bool IsDigits(std::string_view text) {
  return !text.empty() && std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

/// Reads "r2", "max", "artifact" or "x5" in any order. Later values override earlier ones.
void ReadModifier(std::string_view piece, Wish& wish) {
  // Matches anywhere in the piece, so the forms "max1" and "maxartifact" work too; the latter sets
  // both flags.
  if (piece.find("max") != std::string_view::npos) wish.hero.max = true;
  if (piece.find("artifact") != std::string_view::npos) wish.artifact = true;
  // The "r" is optional: "r2" and "2" both set rank 2. Only one digit is accepted, so "r12" leaves
  // the rank unchanged.
  const std::string_view rank = piece.starts_with('r') ? piece.substr(1) : piece;
  if (rank.size() == 1 && IsDigits(rank)) wish.hero.rank = rank[0] - '0';
  // The rest must be digits only, so "x" and "x-3" are ignored. Both "x500" and a number too large
  // to parse end up as mostHeroes.
  if (piece.starts_with('x') && IsDigits(piece.substr(1)))
    wish.quantity = std::min(ParseInteger<std::int32_t>(piece.substr(1)).value_or(mostHeroes), mostHeroes);
}

void ShowHeroUsage() {
  DebugManager::Show(
      "Invalid hero XML name",
      "format is currently: [hero_xml](_a) [stars] [lvl] (r[rank]) (max[max]) (artifact[artifact]) "
      "(x[quantity])\n\nexample: 'witch_fire_a 6 60 r2 max artifact x5' would grant an ascended fire witch at 6* lvl60 "
      "rank2 with max skills and an artifact, 5 times");
}

void AwardArtifactOf(const std::string& heroKey) {
  QxDebug_CheatAwardItemsRequest request;
  // Keeps the part before the first underscore: "witch_fire_a" asks for "witch_artifact". A key
  // without an underscore is used whole.
  request.awardID = heroKey.substr(0, heroKey.find('_')) + "_artifact";
  // The empty callback drops the answer, so a refused artifact is not reported.
  CommsManager::Instance().Request(std::move(request), {.timeout = rewardTimeout}, [](ResponseResult, const auto*) {});
}

void AwardHero(const std::string& typed) {
  const Pieces pieces = SplitAll(typed, ' ');
  Wish wish;
  wish.hero.heroKey = pieces.empty() ? std::string() : std::string(pieces[0]);
  // Accepts two other element names by replacing them before the lookup: "witch_order_a" becomes
  // "witch_light_a", and "_chaos" becomes "_dark".
  wish.hero.heroKey = ReplaceAll(std::move(wish.hero.heroKey), "_order", "_light");
  wish.hero.heroKey = ReplaceAll(std::move(wish.hero.heroKey), "_chaos", "_dark");
  // A missing number counts as 0, but a piece that is no integer gives an empty optional, which
  // leads to the usage text below.
  const auto number = [&](std::size_t index) {
    return index < pieces.size() ? ParseInteger<std::int32_t>(pieces[index]) : std::optional(0);
  };
  const auto stars = number(1), level = number(2);
  if (!GetHeroCollectionTemplate(wish.hero.heroKey) || !stars || !level) return ShowHeroUsage();
  wish.hero.stars = *stars;
  wish.hero.level = *level;
  bool exists = false;
  // Looks for the typed star count in the game data. Rows without a count yield -1.
  for (const Row row : GameData::Current().heroStarsData) exists = exists || row.GetOr("starCount", -1) == *stars;
  // Allows ten levels per star: "6 60" passes, while "6 61" is refused since 6 * 10 < 61. The
  // 64-bit product cannot overflow, however many stars were typed.
  if (std::int64_t{*stars} * 10 < *level || !exists)
    return DebugManager::Show("Error", "Don't think you want to make a " + std::to_string(*stars) + "* lvl" +
                                           std::to_string(*level) + " character..");

  // The default must be set before the modifiers are read, as they may replace it.
  wish.hero.rank = 1;
  for (std::size_t i = 3; i < pieces.size(); ++i) ReadModifier(pieces[i], wish);
  // A rank above 1 implies maximum skills, even if "max" was not typed.
  wish.hero.max = wish.hero.max || wish.hero.rank > 1;
  // A rank that is too high is lowered and reported, but the award still goes ahead.
  if (wish.hero.rank > RANK_HERO_MAX_RANK()) {
    wish.hero.rank = RANK_HERO_MAX_RANK();
    DebugManager::Show("Error", "Max hero rank is currently " + std::to_string(wish.hero.rank));
  }
  for (std::int32_t i = 0; i < wish.quantity; ++i) {
    // A single hero waits for the server's answer before success is shown. With several, the
    // answers are ignored, and one dialog after the loop tells what was requested, so the player
    // does not get a dialog per hero.
    if (wish.quantity == 1)
      DebugManager::Ask(wish.hero, [done = wish.Summary()](const auto&) { DebugManager::Show("Success", done); });
    else
      CommsManager::Instance().Request(wish.hero, {}, [](ResponseResult, const auto*) {});
    // Sent once per hero, without waiting for the hero's own answer.
    if (wish.artifact) AwardArtifactOf(wish.hero.heroKey);
  }
  if (wish.quantity > 1) DebugManager::Show("Good Luck!", "If it worked, you should have been\n" + wish.Summary());
}

// --- equipment and jewels ---

constexpr const char* gotEquipment = "You got some test equipment to play with.";
constexpr const char* gotNoEquipment = "Not sure why, but you didnt get test equipment.";

void CheatTestEquipment(const std::string& typed) {
  QxDebug_CheatEquipmentRequest request;
  // Empty text asks for group 0, while text that is no number asks for group 1.
  request.groupID = typed.empty() ? 0 : DebugManager::ParseIntWithDefault(typed, 1);
  DebugManager::Try(std::move(request), gotEquipment, gotNoEquipment);
}

// Needs at least one piece. Later ones are optional: a key alone asks for 3 stars, rarity "rare"
// and a count of 1, and the ability is set only if a fifth piece exists.
QxDebug_GrantEquipmentRequest ReadEquipment(const Pieces& pieces) {
  QxDebug_GrantEquipmentRequest request;
  request.equipmentKey = pieces[0];
  request.stars = StarsAt(pieces, 3);
  request.rarity = pieces.size() > 2 ? pieces[2] : "rare";
  request.count = NumberAt(pieces, 3, 1);
  if (pieces.size() > 4) request.abilityName = pieces[4];
  return request;
}

void GrantEquipment(const std::string& typed) {
  if (typed.empty()) return DebugManager::Show("Invalid Input", "<equipment_key> [stars] [rarity] [count]");
  std::error_code error;
  // Text that ends in ".txt" and names an existing file is read as a list, and anything else is a
  // single item. With the error code, a path that cannot be checked returns false instead of
  // throwing.
  if (!typed.ends_with(".txt") || !std::filesystem::is_regular_file(typed, error))
    return DebugManager::Try(ReadEquipment(SplitAll(typed, ' ')), gotEquipment, gotNoEquipment);
  std::ifstream file(typed);
  // Each line that is not empty becomes one request. Its columns have the order used for typed
  // text but are separated by tabs.
  for (std::string line; std::getline(file, line);) {
    // Files with Windows line ends leave a '\r' after getline, which would otherwise become part
    // of the last column.
    if (line.ends_with('\r')) line.pop_back();
    if (!line.empty())
      CommsManager::Instance().Request(ReadEquipment(SplitAll(line, '\t')), {}, [](ResponseResult, const auto*) {});
  }
  DebugManager::Show("Good luck", "I've got no idea if it worked so go check it out!");
}

void GrantJewel(const std::string& typed) {
  const std::string usage = "<stat_key> [stars] [count]";
  if (typed.empty()) return DebugManager::Show("Invalid Input", usage);
  const Pieces pieces = SplitAll(typed, ' ');
  auto stat = FindEnum<QxEquipment_StatType>(pieces[0]);
  // A number from 0 to 255 selects the stat by value and takes precedence over a match by name.
  if (const auto number = ParseInteger<std::uint8_t>(pieces[0])) stat = static_cast<QxEquipment_StatType>(*number);
  if (!stat)
    return DebugManager::Show("Invalid Input",
                              "Error in jewel info - there is no stat '" + std::string(pieces[0]) + "'\n\n" + usage);
  QxDebug_GrantJewelRequest request;
  request.jewelStat = *stat;
  // Unlike for equipment, stars and count that were not typed are sent as 0.
  request.stars = StarsAt(pieces, 0);
  request.count = NumberAt(pieces, 2, 0);
  DebugManager::Try(std::move(request), "You got some test jewels to play with.",
                    "Not sure why, but you didnt get test Jewel.");
}

/// Requests an amount that only matters in guilds or the arena.
template <class Request>
DebugOption Points(const char* name, const char* title, const char* message) {
  // `name` is the line in the menu and `title` the heading of the success dialog. Request must
  // have an `amount`, and its response `success` and `failReasonStr`. All three texts must be
  // literals or live as long as the option, since the callbacks keep pointers.
  return {name, [title, message](const std::string& typed) {
            const auto amount = ParseInteger<std::int32_t>(typed);
            // Text that is no number is refused here, whereas the currency options would count it
            // as 1.
            if (!amount) return DebugManager::Show("Invalid amount", "Type a number plz.");
            Request request;
            request.amount = *amount;
            CommsManager::Instance().Request(std::move(request), {},
                                             [title, message](ResponseResult, const auto* response) {
                                               if (!response) return;
                                               if (response->success)
                                                 DebugManager::Show(title, message);
                                               else
                                                 DebugManager::Show("error", response->failReasonStr);
                                             });
          }};
}

void AwardItems(const std::string& typed) {
  QxDebug_CheatAwardItemsRequest request;
  request.awardID = typed;
  // Uses the typed text unchanged as the award ID and keeps a copy for the dialogs. Without an
  // answer nothing is shown.
  CommsManager::Instance().Request(std::move(request), {.timeout = rewardTimeout},
                                   [typed](ResponseResult, QxDebug_CheatAwardItemsResponse* response) {
                                     if (!response) return;
                                     if (response->success)
                                       DebugManager::Show("Items awarded", "You were awarded items " + typed);
                                     else
                                       DebugManager::Show("Cheat Failed", "You were not awarded items " + typed);
                                   });
}

}  // namespace

// The order here is the order in the menu, as cells look up their options by index. Each currency
// entry names its keys and a message in which {0} becomes the amount.
std::vector<DebugOption> DebugManager::MakeItemsOptions() {
  return {
      Currency("Award All Cores",
               {"basic_scroll", "legendary_scroll", "light_dark_scroll", "mystical_scroll", "artifact_core",
                "epic_artifact_core", "legendary_artifact_core"},
               "You were awarded {0} of each scroll"),
      Currency("Award All Ascension Mats", AscensionMaterials(), "You were awarded {0} of each ascension material"),
      {"Award a Hero", AwardHero},
      Currency("Add Hard Currency", {"hard_currency"}, "You were awarded {0} hard currency."),
      Currency("Add Energy", {"energy"}, "You were awarded {0} energy."),
      Currency("Add Soft Currency", {"soft_currency"}, "You were awarded {0} soft currency."),
      Currency("Add Guild Currency", {"guild_currency"}, "You were awarded {0} guild currency."),
      Currency("Add Coop Currency", {"coop_dungeon_energy"}, "You were awarded {0} coop currency."),
      Currency("Add Friends Currency", {"shard_friends_currency"}, "You were awarded {0} friends currency."),
      Currency("Add Rankup Wildcard Mythic Currency", {"shard_hero_rank_wildcard_mythic"},
               "You were awarded {0} rankup wildcard currency."),
      Currency("Add Basic Hero Cores", {"basic_scroll"}, "You were awarded {0} basic hero cores."),
      Currency("Add Epic Hero Cores", {"mystical_scroll"}, "You were awarded {0} epic hero cores."),
      Currency("Add Cash", {"cash"}, "You were awarded {0} cash."),
      {"Add Currency", AddCurrency},
      Currency("Add Arena Energy", {"arena_energy"}, "You were awarded {0} arena energy."),
      Currency("Add Guild War Energy", {"guild_war_energy"}, "You were awarded {0} guild war energy."),
      Currency("Add PVP Blades", {"pvpblades"}, "You were awarded {0} blades."),
      Currency("Add Temple Keys", {"temple_key"}, "You were awarded {0} temple keys."),
      {"Cheat Test Equipment", CheatTestEquipment},
      {"Grant Equipment Item", GrantEquipment},
      {"Grant Jewel", GrantJewel},
      Points<QxGuild_CheatGuildConquestPointsRequest>("Cheat Conquest Points", "Conquest Granted",
                                                      "You are amazing, and all of your friends think so."),
      Points<QxPVP_CheatArenaTrophiesRequest>("Cheat Arena Trophies", "Trophies Granted", "Now get good."),
      {"award items", AwardItems},
  };
}

}  // namespace corvane
