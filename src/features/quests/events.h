#pragma once

#include <memory>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

struct QuestInstance;

/// Base of what happens to one quest.
struct QuestEvent : EventManagerEvent {
  explicit QuestEvent(std::shared_ptr<QuestInstance> quest) : questInstance(std::move(quest)) {}
  std::shared_ptr<QuestInstance> questInstance;
};

/// The server told where a story quest stands.
struct UpdatedStoryQuestEvent : QuestEvent {
  using QuestEvent::QuestEvent;
};
/// A story quest has just begun.
struct NewlyActiveQuestEvent : QuestEvent {
  using QuestEvent::QuestEvent;
};
struct QuestRewardsClaimedEvent : QuestEvent {
  using QuestEvent::QuestEvent;
};
/// Not told at login, when they were completed before.
struct IntroTutorialCompletedEvent : EventManagerEvent {};

/// A quest begins this tutorial, which whoever plays them starts.
struct QuestTutorialEvent : EventManagerEvent {
  QuestTutorialEvent(std::string script, bool atOnce, std::string questKey)
      : script(std::move(script)), atOnce(atOnce), questKey(std::move(questKey)) {}
  std::string script;
  bool atOnce;
  std::string questKey;
};
/// The phone's game service may hear of it.
struct AchievementEvent : EventManagerEvent {
  explicit AchievementEvent(std::string id) : achievementID(std::move(id)) {}
  std::string achievementID;
};

// --- kept as notifications of the client, not fired ---
struct AutoShowStoryDialogEvent : QuestEvent {
  explicit AutoShowStoryDialogEvent(std::shared_ptr<QuestInstance> quest, bool allowCancel = true)
      : QuestEvent(std::move(quest)), allowCancel(allowCancel) {}
  bool allowCancel;
};
struct AutoShowStoryConvoEvent : QuestEvent {
  AutoShowStoryConvoEvent(std::shared_ptr<QuestInstance> quest, std::string convoID)
      : QuestEvent(std::move(quest)), convoID(std::move(convoID)) {}
  std::string convoID;
};

}  // namespace corvane
