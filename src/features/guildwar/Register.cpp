#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/guildwar/DefenseEvents.h"
#include "features/guildwar/WarBoard.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarRegionController.h"
#include "features/guildwar/WarScreenController.h"
#include "features/guildwar/WarTerritoryDialog.h"
#include "ui/currency/CurrencyHudController.h"
#include "ui/screens/Examples.h"

namespace corvane {

void RegisterGuildWar() {
  using engine::Templates;
  Templates::Register<GuildWarScreenController>("GuildWar");
  Templates::Register<GuildWarTerritoryDialog>("GuildWarTerritory");
  Templates::Components<GuildWarBoard, GuildWarGuildObject, GuildWarRegionController, GuildWarTerritoryObject>();

  FeatureManager::Add<DefenseEvents>();
  FeatureManager::Add<GuildWarManager>();
  CurrencyHudController::ShowOnlyWhile("GuildWar", [] { return LocalPlayer().Get<GuildWarManager>().IsWarActive(); });

  Examples::Add([](GuildWarTerritoryDialog& dialog) { dialog.SetTerritory("2"); });
}

}  // namespace corvane
