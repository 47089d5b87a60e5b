#pragma once

#include "engine/scene/Component.h"

namespace corvane {

/// Quests may ask for an object to be seen: the first time that it is enabled counts, by its name and the screen's.
class OnObjectEnabledQuestCondition final : public engine::Component {
 public:
  void OnEnabled() override;

 private:
  bool wasFired_ = false;
};

/// A screen that shows several things under one key, for quests that ask for one of them.
class ScreenWithQuestName {
 public:
  virtual ~ScreenWithQuestName() = default;
  /// Its key and what it shows: "MissionLaunch_GemMine".
  virtual std::string QuestName() const = 0;
};

}  // namespace corvane
