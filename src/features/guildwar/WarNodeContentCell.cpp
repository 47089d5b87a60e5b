#include "features/guildwar/WarNodeContentCell.h"

#include "account/ClientAccountData.h"
#include "battle/flow/MissionXML.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/guilds/GuildInfoVis.h"
#include "features/guildwar/GuildWar2NodeActions.h"
#include "features/guildwar/OwnGuild.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/events.h"
#include "features/launch/StageEnemies.h"
#include "features/worldmap/nodes/NodeLaunch.h"
#include "foundation/Numbers.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/PlayerInfoPanel.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

template <class War>
void WarNodeContentCell<War>::Bind(engine::Binding& bind) {
  using enum engine::Need;
  WarTeamContentCell<War>::Bind(bind);
  bind("nodeNumberText", nodeNumberText_, Optional);
  bind("battleButton", battleButton_);
  bind("playerInfoPanel", playerInfoPanel_, Optional);
  bind("guildInfoVis", guildInfoVis_, Optional);
  bind("bannerDefenseObj", bannerDefenseObj_, Optional);
  bind("bannerDefenseText", bannerDefenseText_, Optional);
  bind("background", background_, Optional);
}

template <class War>
void WarNodeContentCell<War>::OnCreated() {
  WarTeamContentCell<War>::OnCreated();
  battleButton_->onClick.Add([this] { OnBattleClicked(); });
}

template <class War>
void WarNodeContentCell<War>::OnBattleClicked() {
  EventManager::Fire(WarNodeClicked<War>(this->nodeID_));
}

template <class War>
void WarNodeContentCell<War>::configure(const typename War::Node& node, int nodeNumber) {
  const bool isNobodys = node.controllingGuildID.IsEmpty(), isOwn = IsOwnGuild(node.controllingGuildID);
  const bool isDefended = !node.controllingPlayerID.IsEmpty();
  SafeSetActive(guildInfoVis_, !isNobodys);
  SafeSetActive(playerInfoPanel_, isDefended && !node.controllingTeamIDs.empty());
  SafeSetActive(bannerDefenseObj_, isOwn && !isDefended);
  NullSafeSetTextFromLoc(nodeNumberText_, "guildwar_territory_node_title", {nodeNumber + 1});
  if (engine::Text* caption = GetTextLabel(battleButton_))
    NullSafeSetTextFromLoc(engine::Ref(caption), "guildwar_battle_button", {node.energyCost});
  NullSafeSetTextFromLoc(bannerDefenseText_, "guildwar_node_banner_undefended", {node.bannersPerTick});
  if (background_)
    background_->SetColor(LocalPlayer().Get<typename War::Manager>().getColorForGuild(node.controllingGuildID));
  this->ShowNode(node);
  for (const auto& portrait : this->characterPortraits_) SafeSetActive(portrait, false);
  isNobodys ? ShowGuards(node) : ShowHolder(node);
}

template <class War>
void WarNodeContentCell<War>::ShowGuards(const typename War::Node& node) {
  NodeLaunch::LoadMission(node.missionXML, Bound(this, [this, nodeID = node.nodeID](const auto& mission) {
                            const auto* shown = this->Shown();  // may have changed while loading
                            if (!shown || shown->nodeID != nodeID || !shown->controllingGuildID.IsEmpty()) return;
                            if (!mission || mission->Stages.empty()) return;
                            ShowCharacters(this->characterPortraits_,
                                           StageEnemies::Of(*mission, mission->Stages.back(), shown->nodeLevel));
                            this->ShowWoundsOf(*shown);
                          }));
}

template <class War>
void WarNodeContentCell<War>::ShowHolder(const typename War::Node& node) {
  if (guildInfoVis_)
    guildInfoVis_->LoadAndSetInfoForGukey(
        node.controllingGuildID.ToString(),
        LocalPlayer().Get<typename War::Manager>().guildWar()->getSpriteFrameNameForGuild(node.controllingGuildID));
  if (playerInfoPanel_ && !node.controllingPlayerID.IsEmpty())
    playerInfoPanel_->setPlayer(node.controllingPlayerID.ToString(), false, false);
  this->ShowTeamOf(node);
}

template class WarNodeContentCell<FirstWar>;
template class WarNodeContentCell<SecondWar>;

// --- first war ---

void GuildWarNodeContentCell::Bind(engine::Binding& bind) {
  WarNodeContentCell::Bind(bind);
  bind("defenseButton", defenseButton_);
}

void GuildWarNodeContentCell::OnCreated() {
  WarNodeContentCell::OnCreated();
  defenseButton_->onClick.Add([this] { OnBattleClicked(); });
}

void GuildWarNodeContentCell::AllowDeeds(bool allowed) {
  const Node* node = Shown();
  const bool isOwn = node && IsOwnGuild(node->controllingGuildID);
  const bool hasMatesTeam =
      isOwn && !node->controllingPlayerID.IsEmpty() && node->controllingPlayerID != LocalPlayer().KesplayerGukey();
  SafeSetActive(battleButton_, !isOwn);
  SafeSetActive(defenseButton_, isOwn && !hasMatesTeam);
  battleButton_->SetInteractable(allowed);
  defenseButton_->SetInteractable(allowed);
}

// --- second war ---

void GuildWar2NodeContentCell::Bind(engine::Binding& bind) {
  WarNodeContentCell::Bind(bind);
  bind("deployButton", deployButton_);
  bind("healthText", healthText_, engine::Need::Optional);
}

void GuildWar2NodeContentCell::OnCreated() {
  WarNodeContentCell::OnCreated();
  deployButton_->onClick.Add([this] { DeployAirship(nodeID_); });
}

void GuildWar2NodeContentCell::configure(const QxGuildWar2_Node& node, int nodeNumber) {
  WarNodeContentCell::configure(node, nodeNumber);
  const auto& defenders = node.controllingTeamDamageData;
  float health = defenders.empty() ? 1 : 0;  // without data, all are healthy
  for (const auto& its : defenders) health += GuildWar2Data::HealthFraction(its) / static_cast<float>(defenders.size());
  NullSafeSetTextFromLoc(healthText_, "guildwar2_node_health", {TruncateToInt32(health * 100)});
  SafeSetActive(healthText_, node.controllingGuildID.IsEmpty() || !node.controllingTeamIDs.empty());
}

void GuildWar2NodeContentCell::AllowDeeds(bool allowed) {
  const Node* node = Shown();
  const GuildWar2Data* war = LocalPlayer().Get<GuildWar2Manager>().guildWar();
  const bool isFought = node && war->times.inBattlePhase() && !IsOwnGuild(node->controllingGuildID);
  const bool canAttack =
      isFought && war->PlayerCanAttackTerritory(LocalPlayer().KesplayerGukey(), OwnGuild(), node->territoryID);
  SafeSetActive(battleButton_, canAttack);
  battleButton_->SetInteractable(allowed);
  SafeSetActive(deployButton_, isFought && !canAttack && war->CanDeployToTerritory(OwnGuild(), node->territoryID));
}

}  // namespace corvane
