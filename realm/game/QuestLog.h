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
class Players;

enum class QuestState : std::uint8_t { Open, Completed, Rewarded };

/// A player's progress in quests. Quests without an entry have not started.
struct QuestLog {
  struct Entry {
    QuestState state = QuestState::Open;
    std::int32_t count = 0;
    bool hasSeenStory = false;
    bool isKnown = false;  ///< the client knows the quest
    bool told = false;     ///< the client knows the current progress
    /// The granted rewards, in case the answer gets lost.
    Fleeting<std::optional<QxQuest_CompletedQuestRewardsResponse>> rewards = {};
  };
  std::map<std::string, Entry, std::less<>> quests;
  DateTime day;                ///< the day of the current daily quests
  Fleeting<DateTime> awaited;  ///< the next midnight, when the daily quests change
};

/// Selects all quests, or only changes that the client does not know.
enum class QuestNews : bool { All, Fresh };
QxQuest_QuestInstanceStatusMessage StatusOfQuests(Player& player, QuestNews news);

/// Removes daily quests of earlier days and quests of events that have returned.
void BeginDay(Player& player);
/// At midnight, replaces the daily quests and sends the rewards of a week that has ended. Called at each login.
void AwaitNextDay(Players& players, Player& player);

/// Counts an action for quests. Call it wherever a player does what quests may require: Score(player, NodeDefeat,
/// "story_1_3").
void Score(Player& player, QxQuest_ObjectiveType objective, std::string_view argument, std::int32_t amount = 1);

}  // namespace corvane::realm
