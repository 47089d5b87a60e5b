#include "engine/Templates.h"
#include "features/quests/OnObjectEnabledQuestCondition.h"
#include "features/quests/QuestConditions.h"
#include "features/quests/QuestManager.h"

namespace corvane {

void RegisterQuests() {
  engine::Templates::Components<OnObjectEnabledQuestCondition>();
  FeatureManager::Add<QuestManager>();
  ConditionsChecker::Add(QuestConditions());
}

}  // namespace corvane
