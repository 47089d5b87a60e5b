#include "protocol/inventory.h"

#include "protocol/team.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

constexpr std::size_t batchSize = 50;

/// Items come in batches ahead of the answer.
template <class Batch, class Item>
void PushInBatches(Player& player, const std::vector<Item>& items, std::vector<Item> Batch::*list) {
  for (std::size_t i = 0; i < items.size(); i += batchSize) {
    Batch batch;
    (batch.*list).assign(items.begin() + i, items.begin() + std::min(i + batchSize, items.size()));
    player.Push(batch);
  }
}

auto FindTeam(Player& player, const QxGukey& id) {
  return std::find_if(player.teams.begin(), player.teams.end(), [&](const auto& team) { return team.teamID == id; });
}

}  // namespace

void AnswerItems(GameServer& server) {
  server.On<QxBuilding_BuildingLoginDataRequest>([](const QxBuilding_BuildingLoginDataRequest&, Player& player) {
    QxBuilding_BuildingLoginDataResponse answer;
    answer.buildings = player.buildings;
    return answer;
  });
  server.On<QxHero_HeroLoginDataRequest>([](const QxHero_HeroLoginDataRequest&, Player& player) {
    PushInBatches(player, player.heroes, &QxHero_BatchUpdateMessage::heros);
    QxHero_HeroLoginDataResponse answer;
    answer.teams = player.teams;
    return answer;
  });
  server.On<QxEquipment_EquipmentLoginDataRequest>([](const QxEquipment_EquipmentLoginDataRequest&, Player& player) {
    PushInBatches(player, player.equipment, &QxEquipment_BatchUpdateMessage::updatedEquipmentBatch);
    return QxEquipment_EquipmentLoginDataResponse();
  });
  server.On<QxEquipment_JewelLoginDataRequest>([](const QxEquipment_JewelLoginDataRequest&, Player& player) {
    PushInBatches(player, player.jewels, &QxEquipment_BatchJewelUpdateMessage::updatedJewelBatch);
    return QxEquipment_JewelLoginDataResponse();
  });
  server.On<QxInventory_InventoryDataRequest>([](const QxInventory_InventoryDataRequest&, Player& player) {
    QxInventory_InventoryDataMessage capacities;
    for (const char* type : {"HeroRegular", "HeroShadowEthereal", "HeroRegularInactive", "HeroShadowEtherealInactive",
                             "Equipment", "Jewel"}) {
      auto& level = capacities.inventoryData.levels.emplace_back();
      level.itemType = type;
      level.inventoryHardLimit = -1;
    }
    player.Push(capacities);
    return QxInventory_InventoryDataResponse();
  });

  server.On<QxTeam_AddTeamRequest>([](const QxTeam_AddTeamRequest& ask, Player& player) {
    QxTeam_AddTeamResponse answer;
    answer.team = player.teams.emplace_back(ask.team);
    answer.team.teamID = player.teams.back().teamID = player.NewKey();
    return answer;
  });
  server.On<QxTeam_UpdateTeamRequest>([](const QxTeam_UpdateTeamRequest& ask, Player& player) {
    QxTeam_UpdateTeamResponse answer;
    const auto team = FindTeam(player, ask.team.teamID);
    if (team == player.teams.end()) {
      answer.failReasonStr = "noSuchTeam";
      return answer;
    }
    *team = ask.team;
    const auto replaced = FindTeam(player, ask.teamToBeOverridenID);
    if (replaced != player.teams.end() && replaced != team) player.teams.erase(replaced);
    return answer;
  });
  server.On<QxTeam_RemoveTeamRequest>([](const QxTeam_RemoveTeamRequest& ask, Player& player) {
    std::erase_if(player.teams, [&](const auto& team) { return team.teamID == ask.teamID; });
    return QxTeam_RemoveTeamResponse();
  });
}

}  // namespace corvane::realm
