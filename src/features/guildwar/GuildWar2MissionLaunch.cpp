#include "features/guildwar/GuildWar2MissionLaunch.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "features/guildwar/DeployedAirshipChooser.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarTeamManagerDialog.h"
#include "features/guildwar/events.h"
#include "features/launch/TeamSlots.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

// --- GuildWar2MissionLaunch ---

void GuildWar2MissionLaunch::OnCreated() {
  MissionLaunchScreenController::OnCreated();
  Listen<QxGuildWar2CharacterDamageUpdatedMessage>([this](const auto&) {
    if (setup_.mission) OnDamageChanged();
  });
}

void GuildWar2MissionLaunch::ShowEnemyDamage(const std::vector<Damage>& damage) const {
  for (std::size_t i = 0; i < std::min(damage.size(), enemyContainers.size()); ++i)
    enemyContainers[i]->SetCharacterDamageData(damage[i]);
}

std::vector<QxGukey> GuildWar2MissionLaunch::GetBusyCharacterIDs() const {
  std::vector<QxGukey> busy = MissionLaunchScreenController::GetBusyCharacterIDs();
  if (const GuildWar2Data* war = LocalPlayer().Get<GuildWar2Manager>().guildWar())
    for (const auto& [id, health] : war->GetHealthFractionsForPlayerCharacters())
      if (health <= 0) busy.push_back(id);
  return busy;
}

void GuildWar2MissionLaunch::ShowHealth(CharacterPortraitContainer& portrait, const Character& hero) const {
  ShowWounds(portrait, hero.uniqueID);
}

/// Without a free airship, the player returns to the war's screen and sees what the airships do.
void GuildWar2MissionLaunch::CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) {
  if (!teamSlots->Heroes().empty() && LocalPlayer().firstAvailableAirshipID(setup_.context).IsEmpty()) {
    Director().Close(*this);
    return ShowOutOfAirships<SecondWar>();
  }
  MissionLaunchScreenController::CheckRequirements(std::move(then), std::move(onFailure));
}

// --- GuildWar2MissionLaunchDeploy ---

void GuildWar2MissionLaunchDeploy::Bind(engine::Binding& bind) {
  GuildWar2MissionLaunch::Bind(bind);
  bind("deployedAirshipChooser", deployedAirshipChooser_);
}

void GuildWar2MissionLaunchDeploy::SetTerritory(const std::string& territoryID) {
  territoryID_ = territoryID;
  deployedAirshipChooser_->Init([this](const QxGukey& airshipID) { ChooseAirship(airshipID); }, territoryID);
}

void GuildWar2MissionLaunchDeploy::ChooseAirship(const QxGukey& airshipID) {
  const GuildWar2Data* war = LocalPlayer().Get<GuildWar2Manager>().guildWar();
  const auto* territory = war ? war->getTerritoryByID(territoryID_) : nullptr;
  if (!territory) return;
  const auto& stations = territory->deployedAirships;
  const auto station = std::ranges::find(stations, airshipID, &QxGuildWar2_DeployedAirshipTask::airshipID);
  if (station == stations.end()) return;
  selectedAirshipID_ = airshipID;
  Heroes heroes;
  for (const QxGukey& id : station->participantIDs)
    if (war->GetHealthFractionForCharacter(id) > 0) heroes.push_back(LocalPlayer().getHeroByID(id));
  FillTeam(std::move(heroes));
}

void GuildWar2MissionLaunchDeploy::CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) {
  MissionLaunchScreenController::CheckRequirements(
      [then = std::move(then), airship = selectedAirshipID_](const QxGukey&) { then(airship); }, std::move(onFailure));
}

}  // namespace corvane
