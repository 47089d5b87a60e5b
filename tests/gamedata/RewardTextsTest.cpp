#include "gamedata/RewardTexts.h"

#include <gtest/gtest.h>

#include "foundation/LocalizationService.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

TEST(RewardTexts, Rewards) {
  const auto dump = [](std::string_view text) {
    std::string all;
    for (const RewardItem& item : getRewardItemPairsFromString(text))
      all += item.rewardItemKey + '*' + std::to_string(item.quantity) + ' ';
    return all;
  };
  for (const auto& [text, items] :
       {std::pair{"", ""}, {" 3 gold, hero_x ", "gold*3 hero_x*1 "}, {"3  gold", "gold*1 "}, {"a,,b", "a*1 *1 b*1 "}})
    EXPECT_EQ(dump(text), items) << text;
  EXPECT_THROW(dump("many gold"), FormatError);
}

TEST(RewardTexts, Currencies) {
  const auto pairs = getCurrencyPairsFromString("1500 soft_currency, 5000000000 gems each");
  ASSERT_EQ(pairs.size(), 2u);
  EXPECT_EQ(pairs[0].currencyKey, "soft_currency");
  EXPECT_EQ(pairs[1].currencyKey, "gems");
  EXPECT_EQ(pairs[1].currencyAmount, 5000000000);
  EXPECT_TRUE(getCurrencyPairsFromString(" ").empty());
  for (const char* text : {"gems", "gems 5", "5 gems,"}) EXPECT_THROW(getCurrencyPairsFromString(text), FormatError);
}

TEST(RewardTexts, Bonuses) {
  const LogLines log;
  auto& texts = Services::Set(std::make_shared<LocalizationService>());
  texts.SetLocalizationFallback([](std::string_view key) { return std::string(key) + " +{0}"; });
  EXPECT_EQ(VIPBonusesFromString("max_energy 10, teams, discount 0.25,luck ten"),
            (std::vector<std::string>{"max_energy +10", "discount +0.25", "luck +2.147484E+09"}));
  EXPECT_TRUE(log.Contain("Malformed vip bonus:  teams"));
  EXPECT_TRUE(log.Contain("Exception parsing bonus value in vip string: luck ten"));
  EXPECT_TRUE(VIPBonusesFromString("").empty());
  Services::Delete<LocalizationService>();
}

}  // namespace
}  // namespace corvane
