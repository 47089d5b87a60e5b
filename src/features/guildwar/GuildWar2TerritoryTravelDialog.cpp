#include "features/guildwar/GuildWar2TerritoryTravelDialog.h"

#include "account/ClientAccountData.h"
#include "features/guildwar/GuildWar2NodeActions.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/events.h"

namespace corvane {

void GuildWar2TerritoryTravelDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind.Action("OnDeployAirship", [this] { OnDeployAirship(); });
  bind.Action("OnViewTerritory", [this] { OnViewTerritory(); });
}

void GuildWar2TerritoryTravelDialog::OnDeployAirship() {
  DialogDidCancel();
  const GuildWar2Data* war = LocalPlayer().Get<GuildWar2Manager>().guildWar();
  const auto* territory = war ? war->getTerritoryByID(endTerritory_) : nullptr;
  if (territory && !territory->nodes.empty()) DeployAirship(territory->nodes.front().nodeID);
}

void GuildWar2TerritoryTravelDialog::OnViewTerritory() {
  DialogDidCancel();
  EventManager::Fire(GuildWar2TerritoryClickedMessage(endTerritory_));
}

}  // namespace corvane
