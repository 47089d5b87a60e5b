#pragma once

#include "features/quests/QuestInfo.h"

namespace corvane {

enum class QuestInstanceState : std::int32_t {
  Invalid,     ///< the quest does not exist, or the server sent an unknown state
  NotStarted,  ///< known, but not started
  NewlyActive,
  Active,
  Completed,  ///< rewards can be claimed
  Rewarded,
  Expired,
  ClientSideCompleted,  ///< completed on the client, not yet confirmed by the server
};

/// The player's progress with a quest. Only the `QuestManager` changes the state.
struct QuestInstance {
  explicit QuestInstance(QuestInfo info) : questInfo(std::move(info)) {}

  QuestInstanceState state = QuestInstanceState::NotStarted;
  const QuestInfo questInfo;
  std::int32_t objectiveCount = 0;  ///< progress towards `questQuantity`
  bool hasSeenStory = false;
  bool isClaimed = false;  ///< rewards were requested, but the server has not confirmed them yet

  // Used by widgets of story quests. Not saved.
  bool viewedHudInfo = false;
  bool viewedSummary = false;

  bool IsCompleted() const { return state == QuestInstanceState::Completed || state == QuestInstanceState::Rewarded; }
  bool IsActive() const { return state == QuestInstanceState::Active || state == QuestInstanceState::NewlyActive; }
};

}  // namespace corvane
