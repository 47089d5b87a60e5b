#pragma once

#include <memory>
#include <optional>

#include "foundation/DateTime.h"
#include "gamedata/GameDatabase.h"

namespace corvane {

enum class QxQuest_ObjectiveType : std::uint8_t;

struct QuestRewardItem {
  std::string name;  ///< key of the item
  std::int32_t amount = 0;
};

/// The definition of a quest, with parsed values.
struct QuestInfo : DB_quest_Entry {
  /// Throws ArgumentError if the quest has an unknown objective.
  explicit QuestInfo(DB_quest_Entry row);
  /// Returns nothing if the quest does not exist or is invalid. Invalid quests are logged.
  static std::optional<QuestInfo> Find(std::string_view key);

  QxQuest_ObjectiveType questObjectiveType;
  std::vector<std::string> questArgumentsSplit;
  std::vector<QuestRewardItem> questRewardItems;

  bool IsStoryQuest() const { return questType == "main" || questType == "side"; }
  bool IsClientQuest() const { return questType == "client"; }
  /// True if any action of the right kind counts.
  bool AnyArgumentCounts() const;
  /// True if the quest's timespans allow it. Daily quests must have one. Cached for up to a minute, since lists of
  /// quests ask often.
  bool IsActiveForTimespan() const;

 private:
  mutable DateTime nextTimespanCheckTime_;
  mutable bool isWithinTimespan_ = false;
};

}  // namespace corvane
