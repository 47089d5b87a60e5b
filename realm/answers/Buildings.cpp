#include <algorithm>

#include "foundation/NumberText.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "protocol/building.h"
#include "realm/game/GameServer.h"
#include "realm/game/Offers.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

/// Checks a condition such as "MinAccountLevel 10" or "MinStoryRegionCompleted story_1 story_diff01".
bool IsMet(const Player& player, std::string_view condition) {
  const auto words = SplitAll(condition, ' ');
  if (words[0] == "MinAccountLevel") return AccountLevel(player) >= ParseInteger<std::int32_t>(words.at(1)).value_or(0);
  if (words[0] != "MinStoryRegionCompleted") return false;
  return std::ranges::any_of(player.map.storyRegions, [&](const auto& region) {
    return region.regionKey == words.at(1) && std::ranges::count(region.completedDifficulties, words.at(2)) > 0;
  });
}

}  // namespace

void AnswerBuildings(GameServer& server) {
  server.On<QxBuilding_BuildingLoginDataRequest>([](const QxBuilding_BuildingLoginDataRequest&, Player& player) {
    QxBuilding_BuildingLoginDataResponse answer;
    answer.buildings = player.buildings;
    return answer;
  });
  server.On<QxBuilding_UpgradeRequest>([](const QxBuilding_UpgradeRequest& ask, Player& player) {
    const auto building = std::ranges::find(player.buildings, ask.targetId, &QxItem_BuildingItem::uniqueID);
    if (building == player.buildings.end()) throw Refusal("label_error");
    const std::string next = building->buildingKey + '_' + std::to_string(building->level + 1);
    const Row level = player.Data().buildingLevelsData.Find(next);
    if (!level) throw Refusal("label_error");
    const std::string conditions = building->level == 0 ? level.GetOr("conditions", "") : "";
    for (const std::string_view condition : Split(conditions, ','))
      if (!IsMet(player, condition)) throw Refusal("building_locked_title");
    Redeem(player, FindOffer(player.Data(), level.GetOr("upgradeOffer", "")));
    ++building->level;
    QxBuilding_UpdateMessage update;
    update.building = *building;
    player.Push(update);
    Score(player, QxQuest_ObjectiveType::BuildingLevel, building->buildingKey);
    return QxBuilding_UpgradeResponse();
  });
}

}  // namespace corvane::realm
