#include "protocol/inventory.h"

#include "protocol/team.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Batches.h"
#include "realm/game/GameServer.h"
#include "realm/game/Storage.h"

namespace corvane::realm {
namespace {

bool IsInReserve(Player& player, const QxGukey& hero) { return !hero.IsEmpty() && !player.Hero(hero).isActive; }

auto FindTeam(Player& player, const QxGukey& id) {
  return std::find_if(player.teams.begin(), player.teams.end(), [&](const auto& team) { return team.teamID == id; });
}

}  // namespace

void AnswerItems(GameServer& server) {
  // The equipment of reserve heroes is requested separately when they are shown.
  server.On<QxEquipment_EquipmentLoginDataRequest>([](const QxEquipment_EquipmentLoginDataRequest&, Player& player) {
    PushInBatches(player, player.equipment, &QxEquipment_BatchUpdateMessage::updatedEquipmentBatch,
                  [&](const QxItem_EquipmentItem& piece) { return !IsInReserve(player, piece.equippedHeroID); });
    return QxEquipment_EquipmentLoginDataResponse();
  });
  server.On<QxEquipment_JewelLoginDataRequest>([](const QxEquipment_JewelLoginDataRequest&, Player& player) {
    PushInBatches(player, player.jewels, &QxEquipment_BatchJewelUpdateMessage::updatedJewelBatch,
                  [&](const QxItem_JewelItem& jewel) {
                    return jewel.equippedEquipmentID.IsEmpty() ||
                           !IsInReserve(player, player.Equipment(jewel.equippedEquipmentID).equippedHeroID);
                  });
    return QxEquipment_JewelLoginDataResponse();
  });
  server.On<QxInventory_InventoryDataRequest>([](const QxInventory_InventoryDataRequest&, Player& player) {
    player.Push(Capacities(player));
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
