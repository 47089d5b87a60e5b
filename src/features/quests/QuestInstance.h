#pragma once

#include "features/quests/QuestInfo.h"

namespace corvane {

enum class QuestInstanceState : std::int32_t {
  Invalid,     ///< there is no such quest, or the server said something unknown of it
  NotStarted,  ///< known to the player, but not begun
  NewlyActive,
  Active,
  Completed,  ///< its rewards wait
  Rewarded,
  Expired,
  ClientSideCompleted,  ///< the client found it done, and the server has not heard of it yet
};

/// How far the player has got with a quest. It lives as long as the quest's manager, which alone changes its state.
struct QuestInstance {
  explicit QuestInstance(QuestInfo info) : questInfo(std::move(info)) {}

  QuestInstanceState state = QuestInstanceState::NotStarted;
  const QuestInfo questInfo;
  std::int32_t objectiveCount = 0;  ///< of `questQuantity`
  bool hasSeenStory = false;
  bool isClaimed = false;  ///< the server has not said yet that its rewards were given

  // Of the story quests' widgets, until the next login.
  bool viewedHudInfo = false;
  bool viewedSummary = false;

  bool IsCompleted() const { return state == QuestInstanceState::Completed || state == QuestInstanceState::Rewarded; }
  bool IsActive() const { return state == QuestInstanceState::Active || state == QuestInstanceState::NewlyActive; }
};

}  // namespace corvane
