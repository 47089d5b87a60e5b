/*
 * Checks the parsers for reward lists such as '3 gold, hero_x' and the steps that turn their keys
 * into items and shown texts. The parsers differ in strictness: some skip a malformed part,
 * another throws, and the one for bonuses also logs. Finding items needs the current GameData, and
 * shown texts need a localization service, which the tests register and delete again.
 */
#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"

#include <gtest/gtest.h>

#include "foundation/LocalizationService.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"

namespace corvane {
namespace {

TEST(RewardTexts, ReadsRewards) {
  const auto dump = [](std::string_view text) {
    std::string all;
    for (const RewardItem& item : getRewardItemPairsFromString(text))
      all += item.rewardItemKey + '*' + std::to_string(item.quantity) + ' ';
    return all;
  };
  // A missing amount counts as 1. A double space loses the amount, an empty part becomes an item
  // with an empty key, and a part whose amount is not a number is dropped.
  for (const auto& [text, items] : {std::pair{"", ""},
                                    {" 3 gold, hero_x ", "gold*3 hero_x*1 "},
                                    {"3  gold", "gold*1 "},
                                    {"a,,b", "a*1 *1 b*1 "},
                                    {"many gold, 2 gems", "gems*2 "}})
    EXPECT_EQ(dump(text), items) << text;
}

TEST(RewardTexts, ReadsCurrencies) {
  // The second amount does not fit into 32 bits, and the word after the key is ignored.
  const auto pairs = getCurrencyPairsFromString("1500 soft_currency, 5000000000 gems each");
  ASSERT_EQ(pairs.size(), 2u);
  EXPECT_EQ(pairs[0].currencyKey, "soft_currency");
  EXPECT_EQ(pairs[1].currencyKey, "gems");
  EXPECT_EQ(pairs[1].currencyAmount, 5000000000);
  EXPECT_TRUE(getCurrencyPairsFromString(" ").empty());
  // An amount must come first in every part. The trailing comma fails as well, because it leaves
  // an empty last part.
  for (const char* text : {"gems", "gems 5", "5 gems,"}) EXPECT_THROW(getCurrencyPairsFromString(text), FormatError);
  // This variant skips the part without an amount instead of throwing.
  EXPECT_EQ(getCurrencyRewardsFromString("gems, 5 gems").size(), 1u);
}

TEST(RewardTexts, FindsItemsInTheirTables) {
  GameData::SetCurrent(SmallGameData({{"currencies", "key,titleSingular,icon\ngold,Gold,coin\nboth"},
                                      {"heroes", "heroKey\nknight\nboth"},
                                      {"jewels", "key\nround"},
                                      {"guildwar_completion_rewards", "tier,place1GuildWarRating\nbronze,25"}}));
  // The key that is in no table is dropped, leaving four items. 'both' is a currency and a hero,
  // and the currency wins.
  const auto items = getItemPairsFromString("2 unknown_key, 3 gold, both, 4 knight, round");
  ASSERT_EQ(items.size(), 4u);
  EXPECT_EQ(items[0].currencyKey, "gold");
  EXPECT_EQ(items[0].quantity, 3);
  EXPECT_EQ(items[1].currencyKey, "both");
  EXPECT_EQ(items[1].heroKey, "");
  EXPECT_EQ(items[2].heroKey, "knight");
  EXPECT_EQ(items[3].jewelKey, "round");

  EXPECT_EQ(GetGuildWarPlacementRewardsForTierAndPlace("bronze", 1).quantity, 25);
  // A place without a column gives no reward, but a tier without a row throws.
  EXPECT_EQ(GetGuildWarPlacementRewardsForTierAndPlace("bronze", 2).quantity, 0);
  EXPECT_THROW(GetGuildWarPlacementRewardsForTierAndPlace("gold", 1), KeyError);

  auto& texts = Services::Set(std::make_shared<LocalizationService>());
  // The pattern puts the second argument first, which shows that the name is {0} and the amount
  // {1}.
  texts.SetLocalizationFallback(
      [](std::string_view key) { return std::string(key == "rewardVis_item_with_quantity" ? "{1} x {0}" : key); });
  const auto gold = TryGetCurrencyTextAndImageFromKey("gold", 5);
  ASSERT_TRUE(gold);
  EXPECT_EQ(gold->text, "5 x Gold");
  EXPECT_EQ(gold->imageName, "coin");
  // 'knight' exists as a hero but not as a currency, so there is no result.
  EXPECT_FALSE(TryGetCurrencyTextAndImageFromKey("knight", 5));
  Services::Delete<LocalizationService>();
}

TEST(RewardTexts, ReadsVipBonuses) {
  const LogLines log;
  auto& texts = Services::Set(std::make_shared<LocalizationService>());
  texts.SetLocalizationFallback([](std::string_view key) { return std::string(key) + " +{0}"; });
  // 'teams' has no value and is left out. 'luck ten' is logged but kept, with 2147483647 shown in
  // seven digits.
  EXPECT_EQ(VIPBonusesFromString("max_energy 10, teams, discount 0.25,luck ten"),
            (std::vector<std::string>{"max_energy +10", "discount +0.25", "luck +2.147484E+09"}));
  EXPECT_TRUE(log.Contain("Malformed vip bonus:  teams"));
  EXPECT_TRUE(log.Contain("Exception parsing bonus value in vip string: luck ten"));
  EXPECT_TRUE(VIPBonusesFromString("").empty());
  Services::Delete<LocalizationService>();
}

}  // namespace
}  // namespace corvane
