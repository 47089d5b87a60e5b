#pragma once

#include <memory>
#include <string>

#include "foundation/EventManager.h"

namespace corvane {

struct QuestInstance;

/// Base class of events about a quest.
struct QuestEvent : EventManagerEvent {
  explicit QuestEvent(std::shared_ptr<QuestInstance> quest) : questInstance(std::move(quest)) {}
  std::shared_ptr<QuestInstance> questInstance;
};

/// Fired when the server has sent the progress of quests, and when daily quests have restarted.
struct QuestsUpdatedEvent : EventManagerEvent {};
/// Fired when the server has sent the state of a story quest.
struct UpdatedStoryQuestEvent : QuestEvent {
  using QuestEvent::QuestEvent;
};
/// Fired when a story quest has started.
struct NewlyActiveQuestEvent : QuestEvent {
  using QuestEvent::QuestEvent;
};
struct QuestRewardsClaimedEvent : QuestEvent {
  using QuestEvent::QuestEvent;
};
/// Not fired at login if the tutorials were completed earlier.
struct IntroTutorialCompletedEvent : EventManagerEvent {};

/// Fired when a quest requests a tutorial.
struct QuestTutorialEvent : EventManagerEvent {
  QuestTutorialEvent(std::string script, bool atOnce, std::string questKey)
      : script(std::move(script)), atOnce(atOnce), questKey(std::move(questKey)) {}
  std::string script;
  bool atOnce;
  std::string questKey;
};
/// Fired for achievements, which the phone's game service can record.
struct AchievementEvent : EventManagerEvent {
  explicit AchievementEvent(std::string id) : achievementID(std::move(id)) {}
  std::string achievementID;
};

// --- added to the client's notifications; the map decides when to show them ---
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
