#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/DateTime.h"
#include "protocol/quest.h"
#include "realm/game/PlainJson.h"

namespace corvane::realm {

class Player;

enum class QuestState : std::uint8_t { Open, Completed, Rewarded };

/// How far a player has got with the quests. Those without an entry have not been begun.
struct QuestLog {
  struct Entry {
    QuestState state = QuestState::Open;
    std::int32_t count = 0;
    bool hasSeenStory = false;
    bool isKnown = false;  ///< the client has heard of it
    bool told = false;     ///< and knows where it stands now
    /// As they were granted: the answer may get lost.
    Fleeting<std::optional<QxQuest_CompletedQuestRewardsResponse>> rewards = {};
  };
  std::map<std::string, Entry, std::less<>> quests;
  DateTime day;                ///< to which the daily quests belong
  Fleeting<DateTime> awaited;  ///< midnight, when the next ones begin
};

/// Where all quests stand, or only those that the client has not heard of.
enum class QuestNews : bool { All, Fresh };
QxQuest_QuestInstanceStatusMessage StatusOfQuests(Player& player, QuestNews news);

/// Removes the entries of daily quests that belong to an earlier day.
void BeginDay(Player& player);
/// Daily quests begin anew at midnight, also for a player who is there then. Called at each login.
void AwaitNextDay(Player& player);

/// Whoever lets a player do something that quests ask for says so here: Score(player, NodeDefeat, "story_1_3").
void Score(Player& player, QxQuest_ObjectiveType objective, std::string_view argument, std::int32_t amount = 1);

}  // namespace corvane::realm
