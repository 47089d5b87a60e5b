#pragma once

#include "engine/scene/Component.h"

namespace corvane {

/// Reports to quests when its object is shown for the first time, with the names of the object and the screen.
class OnObjectEnabledQuestCondition final : public engine::Component {
 public:
  void OnEnabled() override;

 private:
  bool wasFired_ = false;
};

/// A screen that quests can distinguish by its content, although its key is always the same.
class ScreenWithQuestName {
 public:
  virtual ~ScreenWithQuestName() = default;
  /// Returns the key and the content, such as "MissionLaunch_GemMine".
  virtual std::string QuestName() const = 0;
};

}  // namespace corvane
