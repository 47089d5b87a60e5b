#include "account/ClientAccountData.h"
#include "features/quests/QuestManager.h"
#include "features/tutorial/TutorialBattle.h"
#include "features/tutorial/TutorialCommands.h"
#include "features/tutorial/TutorialHighlights.h"
#include "features/tutorial/TutorialManager.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "session/BuildConfig.h"

namespace corvane {

bool TutorialManager::IgnoresInventoryCheck() const {
  return std::ranges::any_of(tutorialInstances_, [](const Run& run) {
    const auto quest = run->questId.empty() ? std::nullopt : QuestInfo::Find(run->questId);
    return quest && quest->ignoreInventorySpaceCheck;
  });
}

bool TutorialManager::CanClickCharacter(std::string_view xmlName) const {
  bool isAnotherWanted = false;
  for (const Run& run : tutorialInstances_) {
    if (const auto* wait = dynamic_cast<const TutorialCommand_Wait*>(run->currentBlockingCommand)) {
      if (wait->startStage > 0 || wait->duration > 0) return false;
    } else if (const auto* wanted = dynamic_cast<const TutorialCommand_HighlightEntity*>(run->currentBlockingCommand)) {
      if (wanted->characterID == xmlName) return true;
      // If this unit is absent, the highlight points at a position.
      isAnotherWanted |= MarkerOf(wanted->characterID) != nullptr;
    }
  }
  return !isAnotherWanted;
}

bool TutorialManager::ControlsMissionExit() const {
  return std::ranges::any_of(tutorialInstances_, [](const Run& run) { return run->isControllingMissionExit; });
}

std::string TutorialManager::GetTutorialMissionKey() const {
  if (BuildConfig::GetBoolConfigValue("FORCE_NO_TUTORIAL")) return {};
  const auto& quests = LocalPlayer().Get<QuestManager>();
  std::string next;
  for (const Row row : GameData::Current().questMissionData) {
    const std::string_view key = row.Key();
    if (!quests.GetLiveStateForQuest(key)) return {};
    const QuestInstanceState state = quests.GetStateForQuest(key);
    const bool isOpen = state == QuestInstanceState::NewlyActive || state == QuestInstanceState::Active;
    if (next.empty() && isOpen && row.GetOr("tutorialFlowID", "") == quests.introTutorialFlowID()) next = key;
  }
  return next;
}

void TutorialManager::LaunchTutorialMission(const std::string& questKey, std::function<void()> leaveScreens) {
  const Row row = GameData::Current().questMissionData.At(questKey);
  std::vector<std::string> heroes;
  const std::string names = row.GetOr("required_characters", "");
  for (const std::string_view name : Split(names, ',')) heroes.emplace_back(name);
  LaunchTutorialBattle(row.GetOr("region_key", ""), row.GetOr("node_key", ""), HeroesNamed(heroes),
                       std::move(leaveScreens));
}

}  // namespace corvane
