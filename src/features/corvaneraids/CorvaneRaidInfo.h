#pragma once

#include <memory>
#include <string>
#include <vector>

#include "protocol/corvaneraids.h"

namespace corvane {

class Character;
struct MissionXML;

/// The boss that the player is about to attack, and with which bounty. It goes from screen to screen until the attack.
struct CorvaneRaidInfo {
  QxCorvaneRaid_RaidBoss boss;
  std::shared_ptr<Character> bossC;  ///< for portraits
  std::string smxml;                 ///< the text of its mission
  std::shared_ptr<const MissionXML> mxml;
  QxItem_RaidBountyItem bounty;
  std::vector<QxCorvaneRaid_Constraint> metConstraints;  ///< those of the bounty that the team meets
};

/// The name of the boss's mission; empty for a boss that no table knows.
std::string GetMissionXMLName(const QxCorvaneRaid_RaidBoss& boss);
/// The boss as portraits show it, with six stars and the level of its floor. Null if its mission is not loaded yet.
std::shared_ptr<Character> GetCharacterForBoss(const QxCorvaneRaid_RaidBoss& boss);

}  // namespace corvane
