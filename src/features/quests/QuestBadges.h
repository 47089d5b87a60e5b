#pragma once

#include <string>

#include "engine/Routine.h"
#include "ui/controls/CountControl.h"

namespace corvane {

/// On the button that opens the quests: how many have begun since it was last tapped.
class QuestListControl final : public CountControl {
 public:
  void OnStarted() override;
  std::int32_t GetCount() override;
};

/// How many quests of some kinds have rewards that wait.
class QuestsCompletedCountControl final : public CountControl {
 public:
  void Bind(engine::Binding& bind) override;
  std::int32_t GetCount() override;

 private:
  std::string questTypeNameFilter_;  // between commas; none: all
  std::string questSubTypeNameFilter_;
};

/// Says that all of today's quests are done, and when the next ones come.
class QuestsEmptyDisplay final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;

 private:
  engine::Routine CountDown();
  engine::Ref<engine::Text> text_;
};

}  // namespace corvane
