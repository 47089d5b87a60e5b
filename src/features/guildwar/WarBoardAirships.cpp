/*
 * Adds the airships to the boards of both wars. In the first war a flight is a mere effect: one
 * event makes one airship, which flies from the guild's home to the node's territory. In the
 * second war the board keeps one object for each travelling airship and matches them with the
 * war's tasks on each refresh. The overrides run the shared version first, so markers and
 * positions are ready before an airship needs them.
 */
#include "account/ClientAccountData.h"
#include "engine/ui/Text.h"
#include "features/guildwar/WarBoard.h"
#include "features/guildwar/WarManager.h"
#include "net/ClientTime.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

// --- first war ---

void GuildWarBoard::Bind(engine::Binding& bind) {
  WarBoard::Bind(bind);
  bind("airshipsLayerObject", airshipsLayerObject_);
  bind("boardAirshipTemplate", boardAirshipTemplate_);
}

void GuildWarBoard::OnCreated() {
  WarBoard::OnCreated();
  Listen<GuildWarNodeAttackedMessage>([this](const auto& event) { OnNodeAttacked(event); });
}

void GuildWarBoard::OnNodeAttacked(const GuildWarNodeAttackedMessage& event) {
  const GuildWarData& war = *LocalPlayer().Get<GuildWarManager>().guildWar();
  const QxGuildWar_Node* node = war.getNodeByID(event.nodeID);
  const std::int32_t guild = node ? war.getIndexForGuild(node->controllingGuildID) : -1;
  if (guild < 0 || !ActiveAndEnabled()) return;
  GuildWarBoardAirship& airship = boardAirshipTemplate_.Copy(airshipsLayerObject_.Get());
  airship.Init(LocalPlayer().Get<GuildWarManager>().getColorForGuild(node->controllingGuildID));
  // Placed at home before it is activated, so that it does not appear elsewhere first.
  airship.Object().SetPosition(HomeOf(guild));
  airship.Object().SetActive(true);
  airship.SpawnAnimationAndMoveTo(PositionOf(node->territoryID));
}

// --- second war ---

void GuildWar2TerritoryObject::Bind(engine::Binding& bind) {
  WarTerritoryObject::Bind(bind);
  bind("playerDeployedAirshipsCountParent", playerDeployedAirshipsCountParent_, engine::Need::Optional);
  bind("playerDeployedAirshipsCount", playerDeployedAirshipsCount_, engine::Need::Optional);
}

void GuildWar2TerritoryObject::SetTerritoryInfo(const QxGuildWar2_Territory& territory) {
  WarTerritoryObject::SetTerritoryInfo(territory);
  // An airship of the player counts until its end time: with one that ended a minute ago and one
  // ending in an hour, the count is 1. The passing of time alone does not update it, just the next
  // refresh.
  const auto count = std::ranges::count_if(territory.deployedAirships, [](const auto& task) {
    return task.playerID == LocalPlayer().KesplayerGukey() && task.endTime > ClientTime::CurrentTime();
  });
  SafeSetActive(playerDeployedAirshipsCountParent_, count > 0);
  NullSafeSetText(playerDeployedAirshipsCount_, std::to_string(count));
}

void GuildWar2Board::Bind(engine::Binding& bind) {
  WarBoard::Bind(bind);
  bind("airshipsLayerObject", airshipsLayerObject_);
  bind("deployingAirshipTemplate", deployingAirshipTemplate_);
}

void GuildWar2Board::OnCreated() {
  WarBoard::OnCreated();
  Listen<GuildWar2DeployingAirshipsRefreshedMessage>([this](const auto&) { RefreshDeployingAirships(); });
}

void GuildWar2Board::InitTerritories() {
  WarBoard::InitTerritories();
  // Events about airships have no effect while the board is disabled, so a full refresh must catch
  // up on them.
  RefreshDeployingAirships();
}

void GuildWar2Board::RefreshDeployingAirships() {
  const GuildWar2Data* war = LocalPlayer().Get<GuildWar2Manager>().guildWar();
  if (!war || !ActiveAndEnabled()) return;
  const auto& tasks = war->GetDeployingAirships();
  std::erase_if(deployingAirships_, [&](const auto& shown) {
    const bool isGone = !tasks.contains(shown.first);
    if (isGone && shown.second) shown.second->Object().Destroy();
    return isGone;
  });
  for (const auto& [id, task] : tasks) {
    // An unknown id creates an empty entry, which gets a new object, while a known one keeps its
    // object and takes the new task. If A and B are shown and the tasks are B and C, A is
    // destroyed above, B updated and C made.
    auto& airship = deployingAirships_[id];
    if (!airship) airship = &deployingAirshipTemplate_.Copy(airshipsLayerObject_.Get());
    airship->SetDeployingTask(task, PositionOf(task.startTerritoryID), PositionOf(task.endTerritoryID));
    airship->Object().SetActive(true);
  }
}

}  // namespace corvane
