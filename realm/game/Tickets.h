#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "protocol/mission.h"
#include "realm/game/PlainJson.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {

class Player;

/// A battle that a player may fight once.
struct Battle {
  QxGukey regionID = {};
  std::string nodeKey = {};  ///< in the table of node types: its mission, and what it drops
  std::string mission = {};  ///< where no type of node names it
  std::int32_t level = 1;    ///< by which its rewards grow
  std::vector<QxGukey> characterIDs = {}, allyIDs = {};
  QxGukey airshipID = {};
  /// Hears how it ended, before a victory is rewarded, and can add to the answer.
  std::function<void(Player& player, bool isWon, QxMission_MissionResultsResponse& answer)> onEnd = {};

  /// Without the friends' heroes.
  std::vector<QxGukey> OwnHeroes() const;
};

/// Those that have begun, by the keys of their tickets.
struct Tickets {
  Fleeting<std::map<std::string, Battle>> open;
};

/// Lets the player fight it, and keeps the team for the next time. Throws Refusal when a hero is somebody else's.
QxMission_MissionInfo IssueTicket(Player& player, Battle battle);

/// What a victory brings, not yet granted.
std::vector<Reward> VictoryDrops(Player& player, const Battle& battle);
/// For each hero who fought.
inline std::int64_t VictoryXp(const Battle& battle) { return 300 + 40 * battle.level; }
/// Grants both.
QxReward_RewardDefinition RewardVictory(Player& player, const Battle& battle);

template <class Response>
Response Refuse(QxMission_FailReasonCode reason, const char* text = "label_error") {
  Response answer;
  answer.failReasonCode = reason;
  answer.failReasonStr = text;
  return answer;
}

}  // namespace corvane::realm
