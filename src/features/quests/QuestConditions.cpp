#include "features/quests/QuestConditions.h"

#include "account/ClientAccountData.h"
#include "features/quests/QuestManager.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

/// Returns nothing if the quest does not exist, so that it counts neither as completed nor as open.
std::optional<bool> IsCompleted(const std::string& key) {
  const QuestInstanceState state = LocalPlayer().Get<QuestManager>().GetStateForQuest(key);
  if (state != QuestInstanceState::Invalid)
    return state == QuestInstanceState::Completed || state == QuestInstanceState::Rewarded;
  Logger::Error("Validating condition, quest doesn't exist", Logger::LocalAndRemote, {{"quest", key}});
  return std::nullopt;
}

constexpr ConditionsChecker::Condition conditions[] = {
    {"quest_completed", "ValidateQuestCompleted", 1,
     [](const ConditionsChecker::Arguments& args) { return IsCompleted(args[0]) == true; }},
    {"quest_not_completed", "ValidateQuestNotCompleted", 1,
     [](const ConditionsChecker::Arguments& args) { return IsCompleted(args[0]) == false; }}};

}  // namespace

std::span<const ConditionsChecker::Condition> QuestConditions() { return conditions; }

}  // namespace corvane
