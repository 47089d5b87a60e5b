/*
 * Turns the current screen into a text and fires it as a quest objective together with the
 * object's name.
 */
#include "features/quests/OnObjectEnabledQuestCondition.h"

#include "account/events.h"
#include "engine/scene/SceneObject.h"
#include "protocol/quest.h"
#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void OnObjectEnabledQuestCondition::OnEnabled() {
  // The flag is set before the screen is looked up, so an enabling without a screen also uses up
  // the single report.
  if (std::exchange(wasFired_, true)) return;
  const ScreenController* screen =
      ScreenDirector::ScreenDirectorIsInitialized() ? ScreenDirector::Director().CurrentScreen() : nullptr;
  const auto* named = dynamic_cast<const ScreenWithQuestName*>(screen);
  const std::string screenText = named ? named->QuestName() : screen ? screen->ScreenKey() : std::string();
  EventManager::Fire(QuestObjective(QxQuest_ObjectiveType::OnObjectEnabled, Object().Name(), screenText));
}

}  // namespace corvane
