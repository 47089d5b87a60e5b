#pragma once

#include <memory>
#include <string>
#include <vector>

#include "protocol/corvaneraids.h"

namespace corvane {

class Character;
struct MissionXML;

/// The boss to attack and the chosen bounty. Passed from screen to screen until the attack.
struct CorvaneRaidInfo {
  QxCorvaneRaid_RaidBoss boss;
  std::shared_ptr<Character> bossC;  ///< for portraits
  std::string smxml;                 ///< source text of its mission
  std::shared_ptr<const MissionXML> mxml;
  QxItem_RaidBountyItem bounty;
  std::vector<QxCorvaneRaid_Constraint> metConstraints;  ///< constraints of the bounty that the team meets
};

/// Returns the name of the boss's mission, or an empty text for unknown bosses.
std::string GetMissionXMLName(const QxCorvaneRaid_RaidBoss& boss);
/// Returns the boss for portraits, with six stars and the level of its floor. Null if its mission is not loaded yet.
std::shared_ptr<Character> GetCharacterForBoss(const QxCorvaneRaid_RaidBoss& boss);

}  // namespace corvane
