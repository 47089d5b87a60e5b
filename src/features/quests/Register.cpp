#include "engine/Templates.h"
#include "features/quests/OnObjectEnabledQuestCondition.h"
#include "features/quests/QuestBadges.h"
#include "features/quests/QuestConditions.h"
#include "features/quests/QuestDialogController.h"
#include "features/quests/QuestManager.h"

namespace corvane {

void RegisterQuests() {
  engine::Templates::Components<OnObjectEnabledQuestCondition, QuestListControl, QuestsCompletedCountControl,
                                QuestsEmptyDisplay>();
  engine::Templates::Register<QuestDialogController>("Quests");
  FeatureManager::Add<QuestManager>();
  ConditionsChecker::Add(QuestConditions());
}

}  // namespace corvane
