#pragma once

#include <string>

#include "engine/Routine.h"
#include "ui/controls/CountControl.h"

namespace corvane {

/// Counts quests that have started since the player last opened the quest log.
class QuestListControl final : public CountControl {
 public:
  void OnStarted() override;
  std::int32_t GetCount() override;
};

/// Counts completed quests of some types whose rewards are not claimed yet.
class QuestsCompletedCountControl final : public CountControl {
 public:
  void Bind(engine::Binding& bind) override;
  std::int32_t GetCount() override;

 private:
  std::string questTypeNameFilter_;  // comma-separated; empty: all
  std::string questSubTypeNameFilter_;
};

/// Tells the player that all quests of today are done, and counts down to the next ones.
class QuestsEmptyDisplay final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;

 private:
  engine::Routine CountDown();
  engine::Ref<engine::Text> text_;
};

}  // namespace corvane
