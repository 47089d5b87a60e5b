#include "account/ClientAccountData.h"
#include "engine/Templates.h"
#include "features/guildwar/CharacterPortrait_CharacterDamageVis.h"
#include "features/guildwar/DefenseEvents.h"
#include "features/guildwar/GuildWar2MissionLaunch.h"
#include "features/guildwar/GuildWar2TerritoryTravelDialog.h"
#include "features/guildwar/GuildWarBuffVis.h"
#include "features/guildwar/GuildWarEndDialogController.h"
#include "features/guildwar/GuildWarStartDialogController.h"
#include "features/guildwar/GuildWarTierRewardsDialogController.h"
#include "features/guildwar/WarBoard.h"
#include "features/guildwar/WarFreeArtifact.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarRegionController.h"
#include "features/guildwar/WarScreenController.h"
#include "features/guildwar/WarTeamManagerDialog.h"
#include "features/guildwar/WarTerritoryDialog.h"
#include "net/ClientTime.h"
#include "services/LocalNotificationsManager.h"
#include "ui/currency/CurrencyHudController.h"
#include "ui/screens/Examples.h"

namespace corvane {
namespace {

void RemindOfWar(const Reminders& remind) {
  const GuildWarData* war = LocalPlayer().Get<GuildWarManager>().guildWar();
  if (!war || !war->times.inProgress()) return;
  const DateTime fight = war->times.GetPrepPhaseEnd(), end = war->times.GetPostPhaseStart();
  if (ClientTime::CurrentTime() < fight)
    remind.At(fight, "notif_war_start");
  else
    remind.At(end, "notif_war_end");
  const DateTime full = LocalPlayer().CurrencyFullDate("guild_war_energy");
  if (full > fight && full < end) remind.At(full, "notif_war_energy_full");
}

}  // namespace

void RegisterGuildWar() {
  using engine::Templates;
  Templates::Register<GuildWarScreenController>("GuildWar");
  Templates::Register<GuildWar2ScreenController>("GuildWar2");
  Templates::Register<GuildWarTerritoryDialog>("GuildWarTerritory");
  Templates::Register<GuildWar2TerritoryDialog>("GuildWar2Territory");
  Templates::Register<GuildWar2TerritoryTravelDialog>("GuildWar2TerritoryTravel");
  Templates::Register<GuildWarTeamManagerDialog>("GuildWarTeamManager");
  Templates::Register<GuildWar2TeamManagerDialog>("GuildWar2TeamManager");
  Templates::Register<GuildWar2MissionLaunch>("MissionLaunchGuildWar2");
  Templates::Register<GuildWar2MissionLaunchDeploy>("MissionLaunchGuildWar2Deploy");
  Templates::Register<GuildWarStartDialogController>("GuildWarStart");
  Templates::Register<GuildWarTierRewardsDialogController>("GuildWarTierRewards");
  Templates::Register<GuildWarEndDialogController>("GuildWarEnd");
  Templates::Components<CharacterPortrait_CharacterDamageVis, GuildWar2FreeArtifact>();
  Templates::Components<GuildWarBoard, GuildWarBuffVis, GuildWarFreeArtifact, GuildWarGuildObject,
                        GuildWarRegionController, GuildWarTerritoryObject>();
  Templates::Components<GuildWar2Board, GuildWar2RegionController, GuildWar2TerritoryObject>();

  LocalNotificationsManager::Add({"guildWar", RemindOfWar});
  FeatureManager::Add<DefenseEvents>();
  FeatureManager::Add<GuildWarManager>();
  FeatureManager::Add<GuildWar2Manager>();
  CurrencyHudController::ShowOnlyWhile("GuildWar", [] { return LocalPlayer().Get<GuildWarManager>().IsWarActive(); });

  Examples::Add([](GuildWarTerritoryDialog& dialog) { dialog.SetTerritory("2"); });
  Examples::Add([](GuildWar2TerritoryDialog& dialog) {
    LocalPlayer().Get<GuildWar2Manager>().LoadGuildWar(
        [shown = engine::Ref(&dialog)](bool, const std::string&) {
          if (shown) shown->SetTerritory("2");
        },
        TapShieldType::None);
  });
  Examples::Add([](GuildWarStartDialogController& dialog) { dialog.SetWar(AnyWar(), "war_tier_3"); });
  Examples::Add([](GuildWarEndDialogController& dialog) {
    if (const GuildWarData* war = LocalPlayer().Get<GuildWarManager>().guildWar())
      dialog.SetWar(*war, war->GetWarTierID());
  });
}

}  // namespace corvane
