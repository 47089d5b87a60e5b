#include "features/guildwar/WarTeamManagerDialog.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/guildwar/GuildWar2AirshipManagerContentCell.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarNodeActions.h"
#include "features/guildwar/WarReply.h"
#include "features/guildwar/events.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

template <class War>
const typename War::Data* WarNow() {
  return LocalPlayer().Get<typename War::Manager>().guildWar();
}

std::vector<CommittedTeam> AirshipsIn(const GuildWarData&) { return {}; }
std::vector<CommittedTeam> AirshipsIn(const GuildWar2Data& war) {
  std::vector<CommittedTeam> airships;
  const auto add = [&](const auto& task) {
    if (task.playerID == LocalPlayer().KesplayerGukey())
      airships.push_back({.nodeID = {}, .airshipID = task.airshipID});
  };
  for (const auto& [id, flight] : war.GetDeployingAirships()) add(flight);
  for (const QxGuildWar2_Territory& territory : war.territories())
    std::ranges::for_each(territory.deployedAirships, add);
  return airships;
}

}  // namespace

template <class War>
void WarTeamManagerContentCell<War>::Bind(engine::Binding& bind) {
  WarTeamContentCell<War>::Bind(bind);
  bind("territoryNameText", territoryNameText_);
  bind("removeTeamButton", removeTeamButton_);
  bind.Action("OnRemoveTeamClicked", [this] { RemoveTeam(); });
}

template <class War>
void WarTeamManagerContentCell<War>::OnCreated() {
  WarTeamContentCell<War>::OnCreated();
  this->SetSelectable(true);
}

template <class War>
void WarTeamManagerContentCell<War>::configure(const CommittedTeam& team) {
  const auto* war = WarNow<War>();
  const auto* node = war ? war->getNodeByID(team.nodeID) : nullptr;
  if (!node) return;
  for (const auto& portrait : this->characterPortraits_) SafeSetActive(portrait, false);
  this->ShowNode(*node);
  this->ShowTeamOf(*node);
  NullSafeSetText(territoryNameText_, war->getNameForTerritory(node->territoryID));
}

template <class War>
void WarTeamManagerContentCell<War>::AllowDeeds(bool allowed) {
  removeTeamButton_->SetInteractable(allowed);
}

template <class War>
void WarTeamManagerContentCell<War>::OnContentCellSelected() {
  if (const auto* node = this->Shown()) EventManager::Fire(WarTerritoryClicked<War>(node->territoryID));
}

/// The list is updated by the server's pushes.
template <class War>
void WarTeamManagerContentCell<War>::RemoveTeam() const {
  const auto* node = this->Shown();
  if (!node) return;
  if (WarNow<War>()->times.hasEnded()) return TellPlayer("refusal_title", "guildwar_over_message");
  typename War::SetDefenseRequest request;
  request.nodeID = node->nodeID;
  request.nodeVersionNumber = node->versionNumber;
  CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult, const auto* response) {
    IsGranted(response,
              std::is_same_v<War, FirstWar> ? "Guild War SetDefense failed" : "Guild War 2 SetDefense failed");
  });
}

template class WarTeamManagerContentCell<FirstWar>;
template class WarTeamManagerContentCell<SecondWar>;

void GuildWarTeamManagerContentCell::Bind(engine::Binding& bind) {
  WarTeamManagerContentCell::Bind(bind);
  bind("editButton", editButton_);
}

void GuildWarTeamManagerContentCell::OnCreated() {
  WarTeamManagerContentCell::OnCreated();
  editButton_->onClick.Add([this] { ActOnWarNode(nodeID_); });
}

void GuildWarTeamManagerContentCell::AllowDeeds(bool allowed) {
  WarTeamManagerContentCell::AllowDeeds(allowed);
  editButton_->SetInteractable(allowed);
}

void GuildWar2TeamManagerCellContainer::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("airshipTaskCell", airshipTaskCell_);
  bind("teamCell", teamCell_);
}

void GuildWar2TeamManagerCellContainer::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
}

void GuildWar2TeamManagerCellContainer::configure(const CommittedTeam& team) {
  SafeSetActive(teamCell_, !team.nodeID.empty());
  airshipTaskCell_->configure(team.airshipID);
  if (!team.nodeID.empty()) teamCell_->configure(team);
}

void GuildWar2TeamManagerCellContainer::UpdateTimeSensitiveContent() {
  if (teamCell_->ActiveAndEnabled()) teamCell_->UpdateTimeSensitiveContent();
}

template <class War>
void WarTeamManagerDialog<War>::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("title", title_);
  bind("totalBannersEarningText", totalBannersEarningText_);
  bind.List("scrollView", scrollView_).template Cells<typename War::TeamManagerCell>(this);
}

template <class War>
void WarTeamManagerDialog<War>::OnCreated() {
  Listen<WarRefreshed<War>>([this](const auto&) { Refresh(); });
  Listen<WarTerritoryRefreshed<War>>([this](const auto&) { Refresh(); });
  Listen<WarNodeRefreshed<War>>([this](const auto&) { Refresh(); });
}

template <class War>
void WarTeamManagerDialog<War>::BeginScreen() {
  Refresh();
}

template <class War>
void WarTeamManagerDialog<War>::SetOutOfAirshipsTitle() {
  NullSafeSetTextFromLoc(title_, "no_available_airships_title");
}

template <class War>
void WarTeamManagerDialog<War>::Refresh() {
  const auto* war = WarNow<War>();
  if (!war) return;
  std::vector<CommittedTeam> teams = AirshipsIn(*war);
  std::int32_t banners = 0;
  for (const auto& territory : war->territories())
    for (const auto& node : territory.nodes) {
      if (node.controllingPlayerID != LocalPlayer().KesplayerGukey()) continue;
      teams.push_back({node.nodeID});
      banners += node.bannersPerTick;
    }
  NullSafeSetTextFromLoc(totalBannersEarningText_, "guildwar_node_banner_defended", {banners});
  this->RefreshItems(*scrollView_, std::move(teams));
}

template class WarTeamManagerDialog<FirstWar>;
template class WarTeamManagerDialog<SecondWar>;

void GuildWar2TeamManagerDialog::OnCreated() {
  WarTeamManagerDialog::OnCreated();
  Listen<GuildWar2DeployingAirshipsRefreshedMessage>([this](const auto&) { Refresh(); });
}

template <class War>
void ShowOutOfAirships() {
  ScreenDirector::Director().PushDialogWithKey(
      War::teamManagerDialog, [](WarTeamManagerDialog<War>& dialog) { dialog.SetOutOfAirshipsTitle(); });
}
template void ShowOutOfAirships<FirstWar>();
template void ShowOutOfAirships<SecondWar>();

}  // namespace corvane
