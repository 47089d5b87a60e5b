#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "protocol/mission.h"
#include "realm/game/Now.h"
#include "realm/game/PlainJson.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {

class Player;

/// A battle that the player may fight once.
struct Battle {
  QxGukey regionID = {};
  std::string nodeKey = {};  ///< usually a row in the table of node types, which defines mission and drops
  std::string mission = {};  ///< for nodes without a row
  std::int32_t level = 1;    ///< rewards increase with it
  std::vector<QxGukey> characterIDs = {}, allyIDs = {};
  QxGukey airshipID = {};
  /// Called after the battle, before the rewards for a victory. Can add to the answer.
  std::function<void(Player& player, bool isWon, QxMission_MissionResultsResponse& answer)> onEnd = {};
  DateTime begun = Now();

  /// Returns the team without heroes of friends.
  std::vector<QxGukey> OwnHeroes() const;
};

/// Started battles, by the key of their ticket.
struct Tickets {
  Fleeting<std::map<std::string, Battle>> open;
};

/// Returns the key of the player's open ticket of the last day for this node, or an empty text. Clients that lost the
/// answer to the start of a battle start it again, but do not pay again.
std::string OpenTicket(const Player& player, std::string_view nodeKey);

/// Allows the player to fight the battle and remembers the team for the next one. Replaces the open ticket for the same
/// node. Throws Refusal if a hero belongs to another player.
QxMission_MissionInfo IssueTicket(Player& player, Battle battle);

/// Returns the items for a victory without granting them.
std::vector<Reward> VictoryDrops(Player& player, const Battle& battle);
/// Returns the experience for each hero who fought, with the player's bonus.
std::int64_t VictoryXp(const Player& player, const Battle& battle);
/// Grants items and experience for a victory.
QxReward_RewardDefinition RewardVictory(Player& player, const Battle& battle);

template <class Response>
Response Refuse(QxMission_FailReasonCode reason, const char* text = "label_error") {
  Response answer;
  answer.failReasonCode = reason;
  answer.failReasonStr = text;
  return answer;
}

}  // namespace corvane::realm
