/*
 * Checks commander skills from three sides: the bonus a skill gives to a hero, the requirements
 * that lock it, and the way wallets are loaded and upgraded. The first two use a
 * CommanderSkillsManager filled directly by Wallet(), with no request for it. The last goes
 * through CommanderSkillsWalletManager, answers its requests as the server would, and reads the
 * effect from the stats of the heroes.
 */
#include "account/ServerTest.h"
#include "account/events.h"
#include "app/GameAroundBattles.h"
#include "battle/units/Character.h"
#include "features/heroes/CommanderSkillsWalletManager.h"
#include "protocol/currency.h"

namespace corvane {
namespace {

using Skill = QxCommanderSkills_Skill;

Skill Make(std::string stat, std::int32_t level, std::string element, std::string faction = {}) {
  Skill skill;
  skill.affectedStat = std::move(stat);
  skill.level = level;
  skill.requirement.element = std::move(element);
  skill.requirement.faction = std::move(faction);
  return skill;
}
// Init takes a whole wallet, so this wraps a list of skills as if the server had sent it.
CommanderSkillsManager Wallet(std::vector<Skill> skills) {
  QxCommanderSkills_SkillWallet wallet;
  wallet.skills = std::move(skills);
  CommanderSkillsManager manager;
  manager.Init(wallet);
  return manager;
}

class CommanderSkillsTest : public ServerTest {
 protected:
  CommanderSkillsTest() { BattleHost::SetCurrent(std::make_shared<GameAroundBattles>()); }
  // The battle host is global, so it is cleared again after each test.
  ~CommanderSkillsTest() { BattleHost::SetCurrent(nullptr); }
  CommanderSkillsWalletManager& wallets = Services::Set(std::make_shared<CommanderSkillsWalletManager>());
};

TEST_F(CommanderSkillsTest, RaiseTheStatInTheirName) {
  LoginAccountData login;
  login.heroes = {Hero(10), Hero(11, ElementType::Water)};
  LogIn(std::move(login));
  const auto hero = account().getHeroByID(Key(10));
  // The case of the element does not matter, as "FIRE" counts for a fire hero, and a skill without
  // an element also applies. The water skill must not reach this hero, and an unknown stat is
  // ignored.
  const auto manager = Wallet({Make("armor_power", 10, "FIRE"), Make("power", 99, "fire"), Make("healingdone", 4, ""),
                               Make("hp", 0, "fire"), Make("speed", 20, "water"), Make("nonsense", 5, "fire")});
  const std::pair<StatType, float> expected[] = {{StatType::Armor, 5},
                                                 {StatType::Power, 25},
                                                 {StatType::HP, 0},
                                                 {StatType::Speed, 0},
                                                 {StatType::HealingOutputBoost, 3}};
  for (const auto& [stat, bonus] : expected)
    EXPECT_FLOAT_EQ(manager.GetCombinedCommanderSkillsStat(stat, *hero), bonus) << static_cast<int>(stat);
  EXPECT_FLOAT_EQ(manager.GetCombinedCommanderSkillsStat(StatType::Speed, *account().getHeroByID(Key(11))), 5);
}

TEST_F(CommanderSkillsTest, AreLockedUntilTheirRequirementsAreMet) {
  GameData::SetCurrent(
      SmallGameData({{"commanderskills_requirements",
                      "stat,statReq,statReqLvl,element,faction\npower,,,,\nhp,power,5,same,\n"
                      "speed,power,5,all,\naim,crit,2,,nomad\ncrit,power,3,,"},
                     {"commanderskills_levels", "level,elementUpgradeCost\n1,5 gold\n2,7 gold\nx,1 gold"},
                     {"commanderskills_data",
                      "stat,requirement,statType,maxValue,maxLevel\n"
                      "power,element,power,20,0\naim,faction,aim,10,20"}}));
  // hp needs power 5 in the same element: fire has it, water has 4 and dark has none. speed needs
  // it in each element. aim needs crit 2 of the nomads, whichever faction asks, and the wallet has
  // that.
  auto manager = Wallet({Make("power", 5, "fire"), Make("power", 4, "water"), Make("crit", 2, "", "nomad")});
  EXPECT_FALSE(manager.IsSkillLocked("fire", "", "power"));
  EXPECT_FALSE(manager.IsSkillLocked("fire", "", "hp"));
  EXPECT_TRUE(manager.IsSkillLocked("water", "", "hp"));
  EXPECT_TRUE(manager.IsSkillLocked("dark", "", "hp"));
  EXPECT_TRUE(manager.IsSkillLocked("fire", "", "speed"));
  EXPECT_FALSE(manager.IsSkillLocked("", "imperium", "aim"));
  EXPECT_FALSE(manager.IsSkillLocked("", "imperium", "crit"));
  for (const auto element : CommanderSkillsManager::ELEMENTS)
    manager.UpdateSkill(Make("power", 5, std::string(element)));
  EXPECT_FALSE(manager.IsSkillLocked("fire", "", "speed"));
  // Updating replaces the power skills of fire and water instead of adding second ones. The 8 are
  // one power skill for each element and the crit of the nomads.
  EXPECT_EQ(manager.GetAllSkills().size(), 8u);

  // The row whose level is "x" is not a number and does not count, so 2 is the highest level.
  EXPECT_EQ(CommanderSkillsManager::GetMaxSkillLevel(), 2);
  EXPECT_EQ(CommanderSkillsManager::GetModForLevel("power", 5), 0);  // the maximum level is 0 in the table
  EXPECT_EQ(CommanderSkillsManager::GetUpgradeCostForLevel(2, true).at(0).currencyAmount, 7);
  EXPECT_EQ(CommanderSkillsManager::GetStatsForElementAndFaction("", "nomad"), std::vector<std::string>{"aim"});
  EXPECT_FALSE(manager.CanAffordUpgrade("light", "", "hp"));
  EXPECT_TRUE(manager.CanAffordUpgrade("fire", "", "power"));  // it costs nothing
}

TEST_F(CommanderSkillsTest, AreLoadedAtLoginAndChangeTheHeroes) {
  LoginAccountData login;
  login.heroes = {Hero(10), Hero(11, ElementType::Water)};
  LogIn(std::move(login));
  const auto power = [&](std::uint64_t hero) {
    return account().getHeroByID(Key(hero))->getStatValue(StatType::Power);
  };
  const float before = power(10);
  const float ofWater = power(11);
  QxAccount_CommanderSkillsWalletResponse answer;
  answer.wallet.commanderID = Key(1);
  answer.wallet.skills = {Make("power", 10, "fire")};
  EXPECT_EQ(Answer<QxAccount_CommanderSkillsWalletRequest>(answer).playerID, Key(1));
  StepUntil([&] { return wallets.GetWalletForLocalPlayer() != nullptr; });
  // Level 10 raises the power by 10 percent as soon as the wallet is there, without a new login or
  // a new list of heroes.
  EXPECT_FLOAT_EQ(power(10), before * 1.1f);

  // Stays empty until the callback runs, so the wait below can tell a missing answer from a failed
  // purchase.
  std::optional<bool> bought;
  wallets.RequestSkillUpgrade("power", answer.wallet.skills[0].requirement,
                              [&](bool success, const Skill& skill) { bought = success && skill.level == 20; });
  QxAccount_CommanderSkillsUpgradeResponse risen;
  risen.skill = Make("power", 20, "fire");
  risen.wallet.commanderID = Key(1);
  risen.wallet.skills = {risen.skill};
  Answer<QxAccount_CommanderSkillsUpgradeRequest>(risen);
  StepUntil([&] { return bought.has_value(); });
  EXPECT_TRUE(*bought);
  EXPECT_FLOAT_EQ(power(10), before * 1.2f);
  // The skill is for fire, so the hero of water keeps the value from before the wallet was loaded.
  EXPECT_FLOAT_EQ(power(11), ofWater);

  int called = 0;
  // Adds 10 for a wallet and 1 for null, so a single number tells which callbacks ran and with
  // what.
  const auto count = [&](const auto* wallet) { called += wallet ? 10 : 1; };
  wallets.RequestSkillWalletForKesplayer({}, count);
  wallets.RequestSkillWalletForKesplayer(Key(1), count);
  // Both calls are answered at once: 1 for the empty key and 10 for the local player's wallet,
  // which is already loaded. The wallet of player 2 has to be requested, and its failure passes
  // null, which makes 12.
  EXPECT_EQ(called, 11);
  wallets.RequestSkillWalletForKesplayer(Key(2), count);
  Answer<QxAccount_CommanderSkillsWalletRequest>(QxAccount_CommanderSkillsWalletResponse(), false);
  StepUntil([&] { return called == 12; });
  wallets.OnLogout();
  EXPECT_EQ(wallets.GetWalletForLocalPlayer(), nullptr);
}

}  // namespace
}  // namespace corvane
