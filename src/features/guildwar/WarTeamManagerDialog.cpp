#include "features/guildwar/WarTeamManagerDialog.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarNodeActions.h"
#include "features/guildwar/WarReply.h"
#include "features/guildwar/WarTerritoryDialog.h"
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

}  // namespace

// --- a node ---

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
void WarTeamManagerContentCell<War>::configure(const std::string& nodeID) {
  const auto* war = WarNow<War>();
  const auto* node = war ? war->getNodeByID(nodeID) : nullptr;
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
  if (const auto* node = this->Shown())
    ScreenDirector::Director().PushDialogWithKey(
        War::territoryDialog, [id = node->territoryID](WarTerritoryDialog<War>& dialog) { dialog.SetTerritory(id); });
}

/// The rows follow what the server then tells.
template <class War>
void WarTeamManagerContentCell<War>::RemoveTeam() const {
  const auto* node = this->Shown();
  if (!node) return;
  if (WarNow<War>()->times.hasEnded()) return TellPlayer("label_error", "guildwar_over_message");
  typename War::SetDefenseRequest request;
  request.nodeID = node->nodeID;
  request.nodeVersionNumber = node->versionNumber;
  CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult, const auto* response) {
    IsGranted(response, "Guild War SetDefense failed");
  });
}

template class WarTeamManagerContentCell<FirstWar>;

void GuildWarTeamManagerContentCell::Bind(engine::Binding& bind) {
  WarTeamManagerContentCell::Bind(bind);
  bind("editButton", editButton_);
}

void GuildWarTeamManagerContentCell::OnCreated() {
  WarTeamManagerContentCell::OnCreated();
  editButton_->onClick.Add([this] { ActOnWarNode(nodeID_, nullptr); });
}

void GuildWarTeamManagerContentCell::AllowDeeds(bool allowed) {
  WarTeamManagerContentCell::AllowDeeds(allowed);
  editButton_->SetInteractable(allowed);
}

// --- all of them ---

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
  std::vector<std::string> nodeIDs;
  std::int32_t banners = 0;
  for (const auto& territory : war->territories())
    for (const auto& node : territory.nodes) {
      if (node.controllingPlayerID != LocalPlayer().KesplayerGukey()) continue;
      nodeIDs.push_back(node.nodeID);
      banners += node.bannersPerTick;
    }
  NullSafeSetTextFromLoc(totalBannersEarningText_, "guildwar_node_banner_defended", {banners});
  this->RefreshItems(*scrollView_, std::move(nodeIDs));
}

template class WarTeamManagerDialog<FirstWar>;

template <class War>
void ShowOutOfAirships() {
  ScreenDirector::Director().PushDialogWithKey(
      War::teamManagerDialog, [](WarTeamManagerDialog<War>& dialog) { dialog.SetOutOfAirshipsTitle(); });
}
template void ShowOutOfAirships<FirstWar>();

}  // namespace corvane
