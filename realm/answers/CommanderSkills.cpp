#include "protocol/commanderskills.h"
#include "gamedata/GameData.h"

#include <algorithm>

#include "gamedata/RewardTexts.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

using Requirement = QxCommanderSkills_Requirement;

/// The commander skills that a player has bought.
struct SkillBook {
  std::vector<QxCommanderSkills_Skill> skills;

  QxCommanderSkills_Skill& Of(const std::string& stat, const Requirement& requirement) {
    const auto known = std::ranges::find_if(
        skills, [&](const auto& skill) { return skill.affectedStat == stat && skill.requirement == requirement; });
    if (known != skills.end()) return *known;
    QxCommanderSkills_Skill& skill = skills.emplace_back();
    skill.affectedStat = stat;
    skill.requirement = requirement;
    return skill;
  }
};

QxCommanderSkills_SkillWallet WalletOf(Player& player) {
  QxCommanderSkills_SkillWallet wallet;
  wallet.commanderID = player.id;
  wallet.skills = player.Of<SkillBook>().skills;
  return wallet;
}

QxCommanderSkills_Skill Upgrade(Player& player, const std::string& stat, const Requirement& requirement) {
  const GameData& data = player.Data();
  SkillBook book = player.Of<SkillBook>();  // a copy, stored only if everything succeeds
  const Row kind = data.commanderSkillsData.Find(stat);
  const bool isElemental = !requirement.element.empty();
  if (!kind || isElemental != requirement.faction.empty() ||
      kind.Get<std::string>("requirement") != (isElemental ? "element" : "faction"))
    throw Refusal("label_error");
  const Row lock = data.commanderSkillsRequirements.Find(stat);
  const std::string before = lock ? lock.GetOr("statReq", "") : "";
  if (!before.empty() && book.Of(before, requirement).level < lock.GetOr("statReqLvl", 0)) throw Refusal("label_error");

  QxCommanderSkills_Skill& skill = book.Of(stat, requirement);
  const Row next = data.commanderSkillsLevels.Find(std::to_string(skill.level + 1));
  if (!next) throw Refusal("label_error");
  player.Pay(
      getCurrencyPairsFromString(next.Get<std::string>(isElemental ? "elementUpgradeCost" : "factionUpgradeCost")));
  ++skill.level;
  const QxCommanderSkills_Skill risen = skill;
  std::erase_if(book.skills, [](const auto& its) { return its.level == 0; });
  player.Of<SkillBook>() = std::move(book);
  return risen;
}

}  // namespace

void AnswerCommanderSkills(GameServer& server) {
  server.On<QxAccount_CommanderSkillsWalletRequest>(
      [&players = server.GetPlayers()](const QxAccount_CommanderSkillsWalletRequest& ask, Player&) {
        const auto owner = players.Find(ask.playerID);
        if (!owner) throw Refusal("label_error");
        QxAccount_CommanderSkillsWalletResponse answer;
        answer.wallet = WalletOf(*owner);
        return answer;
      });
  server.On<QxAccount_CommanderSkillsUpgradeRequest>(
      [](const QxAccount_CommanderSkillsUpgradeRequest& ask, Player& player) {
        QxAccount_CommanderSkillsUpgradeResponse answer;
        answer.skill = Upgrade(player, ask.affectedStat, ask.requirement);
        answer.wallet = WalletOf(player);
        return answer;
      });
}

}  // namespace corvane::realm
