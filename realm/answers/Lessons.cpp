#include <algorithm>
#include <map>

#include "protocol/hero.h"
#include "protocol/inventory.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

/// Items that tutorials can request, by the numbers used in scripts.
const std::map<std::int32_t, const char*> gifts = {{1, "xpmat_fire"}, {2, "speed_boots"}};

/// Repeated requests get the same items, without granting them again.
struct Given {
  std::map<std::int32_t, QxReward_RewardDefinition> byNumber;
};

QxInventory_TutorialInventoryChangeResponse GiveItems(const QxInventory_TutorialInventoryChangeRequest& ask,
                                                      Player& player) {
  if (!ask.uniqueIDs.empty()) throw Refusal("label_error");
  QxInventory_TutorialInventoryChangeResponse answer;
  auto& given = player.Of<Given>().byNumber;
  for (const std::int32_t number : ask.sequentialIDs) {
    const auto gift = gifts.find(number);
    if (gift == gifts.end()) throw Refusal("label_error");
    if (!given.contains(number)) given[number] = Grant(player, ReadRewards(gift->second));
    for (const QxItem_HeroItem& hero : given[number].heroRewards) answer.addedHeroes.push_back(hero.uniqueID);
    for (const QxItem_EquipmentItem& piece : given[number].equipmentRewards)
      answer.addedEquipment.push_back(piece.uniqueID);
  }
  return answer;
}

}  // namespace

void AnswerLessons(GameServer& server) { server.On<QxInventory_TutorialInventoryChangeRequest>(GiveItems); }

}  // namespace corvane::realm
