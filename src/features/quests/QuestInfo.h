#pragma once

#include <memory>
#include <optional>

#include "foundation/DateTime.h"
#include "gamedata/GameDatabase.h"

namespace corvane {

enum class QxQuest_ObjectiveType : std::uint8_t;

struct QuestRewardItem {
  std::string name;  ///< the item's key
  std::int32_t amount = 0;
};

/// A quest as the game defines it, with what is worked out of it once.
struct QuestInfo : DB_quest_Entry {
  /// Throws ArgumentError when it asks for something that no quest can ask for.
  explicit QuestInfo(DB_quest_Entry row);
  /// Nothing when there is no such quest, or none that can be used, which is reported.
  static std::optional<QuestInfo> Find(std::string_view key);

  QxQuest_ObjectiveType questObjectiveType;
  std::vector<std::string> questArgumentsSplit;
  std::vector<QuestRewardItem> questRewardItems;

  bool IsStoryQuest() const { return questType == "main" || questType == "side"; }
  bool IsClientQuest() const { return questType == "client"; }
  /// Whatever the player does that is of the right kind counts.
  bool AnyArgumentCounts() const;
  /// Whether its timespans allow it. Worked out at most once a minute, as lists of quests ask all the time.
  bool IsActiveForTimespan() const;

 private:
  mutable DateTime nextTimespanCheckTime_;
  mutable bool isWithinTimespan_ = false;
};

}  // namespace corvane
