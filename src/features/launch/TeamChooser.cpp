#include "features/launch/TeamChooser.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "account/events.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/teams/CreateTeamDialogController.h"
#include "foundation/Localized.h"
#include "net/CommsManager.h"
#include "protocol/team.h"
#include "ui/controls/Dropdown.h"
#include "ui/controls/LongPressEventTrigger.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

void TeamPortraitContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("nameLabel", nameLabel_);
  bind("charsPanel", charsPanel_);
  bind("characterPortraits", characterPortraits_, Need::Required, 5);
  bind("busyImage", busyImage_, Need::Optional);
  bind("teamContextMenuButton", teamContextMenuButton_);
  bind("teamContextMenu", teamContextMenu_);
  bind("renameButton", renameButton_);
  bind("deleteButton", deleteButton_);
  bind("teamDeletedOverlay", teamDeletedOverlay_);
  bind("undoDeleteTeamButton", undoDeleteTeamButton_);
}

void TeamPortraitContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  Button().onClick.Add([this] { SetTeamContextMenuActive(false); });
  for (const auto& portrait : characterPortraits_) {
    portrait->longPressEnabled = false;  // a long press selects the team instead
    portrait->Object().GetOrAdd<LongPressEventTrigger>().onLongPress.Add([this] { OnContentCellSelected(); });
  }
  teamContextMenuButton_->onClick.Add([this] { SetTeamContextMenuActive(!teamContextMenu_->ActiveSelf()); });
  renameButton_->onClick.Add([this] { Rename(); });
  deleteButton_->onClick.Add([this] { SetIsDeleted(true); });
  undoDeleteTeamButton_->onClick.Add([this] { SetIsDeleted(false); });
  SetTeamContextMenuActive(false);
}

void TeamPortraitContentCell::SetTeam(std::shared_ptr<Team> team, const std::vector<QxGukey>& busyCharacterIDs) {
  SetTeamContextMenuActive(false);
  team_ = std::move(team);
  NullSafeSetText(nameLabel_, AsTyped(team_->getName()));
  const auto& heroes = team_->getAllEntities();
  bool isBusy = false;
  for (std::size_t i = 0; i < characterPortraits_.size(); ++i) {
    auto& portrait = *characterPortraits_[i];
    portrait.Object().SetActive(i < heroes.size());
    portrait.setCharacter(i < heroes.size() ? heroes[i] : nullptr);
    if (i >= heroes.size()) continue;
    const bool busy = std::ranges::find(busyCharacterIDs, heroes[i]->uniqueID) != busyCharacterIDs.end();
    portrait.setBusy(busy);
    isBusy |= busy;
  }
  SafeSetActive(busyImage_, isBusy);
  const bool isSaved = !team_->teamID.IsEmpty();
  SafeSetActive(charsPanel_, isSaved);
  SetIsDeleted(team_->deleted);
  if (!isSaved) SafeSetActive(teamContextMenuButton_, false);
}

void TeamPortraitContentCell::SetIsDeleted(bool deleted) {
  SetTeamContextMenuActive(false);
  team_->deleted = deleted;
  SafeSetActive(teamContextMenuButton_, !deleted);
  teamDeletedOverlay_->SetActive(deleted);
  SetSelectable(!deleted);
}

void TeamPortraitContentCell::SetTeamContextMenuActive(bool active) { teamContextMenu_->SetActive(active); }

void TeamPortraitContentCell::Rename() {
  SetTeamContextMenuActive(false);
  ScreenDirector::Director().PushDialogWithKey("CreateTeam", [team = team_](CreateTeamDialogController& dialog) {
    std::vector<QxGukey> heroes;
    for (const auto& hero : team->getAllEntities()) heroes.push_back(hero->uniqueID);
    dialog.Init(std::move(heroes), team, [](bool, const std::shared_ptr<Team>&) {});  // the list is updated by events
    dialog.SetRenameMode();
  });
}

void TeamChooser::Bind(engine::Binding& bind) {
  bind.List("scrollView", scrollView_).Cells<TeamPortraitContentCell>(this);
  bind("sortStyleDropdown", sortStyleDropdown_, Need::Optional);
  bind("sortDirectionButton", sortDirectionButton_, Need::Optional);
  bind("sortDirectionImage", sortDirectionImage_, Need::Optional);
  bind("editTeamsButton", editTeamsButton_, Need::Optional);
}

void TeamChooser::OnCreated() {
  if (sortStyleDropdown_) {
    sortStyleDropdown_->SetOptions(
        {Localized("team_chooser_sort_by_name"), Localized("panel_character_chooser_sort_by_stars")});
    sortStyleDropdown_->onChosen.Add([this](int style) { SetSorter({TeamSorter::Style{style}, sorter_.dir}); });
  }
  if (sortDirectionButton_) sortDirectionButton_->onClick.Add([this] { SetSorter({sorter_.style, -sorter_.dir}); });
  if (editTeamsButton_)
    editTeamsButton_->onClick.Add([] { ScreenDirector::Director().PushDialogWithKey("TeamEditDialog"); });
  Listen<TeamAddedMessage>([this](const auto&) { refresh(); });
  Listen<TeamUpdatedMessage>([this](const auto&) { refresh(); });
  Listen<TeamRemovedMessage>([this](const auto&) { refresh(); });
}

void TeamChooser::SetSorter(TeamSorter sorter) {
  sorter_ = sorter;
  const auto way = static_cast<float>(sorter_.dir);
  if (sortDirectionImage_) sortDirectionImage_->Object().SetScale({way, way});  // point the arrow the other way
  refresh();
}

void TeamChooser::init(TeamSelectFunc func, bool editMode) {
  teamSelectFunc_ = std::move(func);
  emptyTeam_ = editMode ? std::make_shared<Team>(QxGukey(), Localized("team_chooser_create")) : nullptr;
  SelectedTeam = nullptr;
  SafeSetActive(editTeamsButton_, !editMode);
  refresh();
}

void TeamChooser::setBusyCharacterIDs(std::vector<QxGukey> busyCharacterIDs) {
  busyCharacterIDs_ = std::move(busyCharacterIDs);
  refresh();
}

void TeamChooser::OnLateStep() {
  if (!std::exchange(needsRefresh_, false) || !Session::Current().HasLocalPlayer()) return;
  std::vector<std::shared_ptr<Team>> teams = LocalPlayer().getAllTeams();
  std::ranges::sort(teams, sorter_);
  if (emptyTeam_) teams.insert(teams.begin(), emptyTeam_);
  RefreshItems(*scrollView_, std::move(teams));
}

void TeamChooser::Show(TeamPortraitContentCell& cell, const std::shared_ptr<Team>& team) {
  cell.SetTeam(team, busyCharacterIDs_);
}

const BattleEntity* TeamChooser::BusyHeroOf(const Team& team) const {
  for (const auto& hero : team.getAllEntities())
    if (std::ranges::count(busyCharacterIDs_, hero->uniqueID) > 0) return hero.get();
  return nullptr;
}

void TeamChooser::Selected(const std::shared_ptr<Team>& team) {
  const BattleEntity* busy = BusyHeroOf(*team);
  if (busy && selectWhenBusy_) selectWhenBusy_(static_cast<const Character&>(*busy));
  Select(team);
}

void TeamChooser::Select(const std::shared_ptr<Team>& team) {
  if (BusyHeroOf(*team) || team->deleted) return;
  SelectedTeam = team;
  std::vector<std::shared_ptr<Character>> heroes;
  for (const auto& hero : team->getAllEntities()) heroes.push_back(std::static_pointer_cast<Character>(hero));
  Character::LoadEquipmentIfNeeded(std::move(heroes), Bound(this, [this, team] {
                                     if (teamSelectFunc_ && SelectedTeam == team) teamSelectFunc_(team);
                                   }));
}

void TeamChooser::forceSelectTeam(const std::shared_ptr<Team>& team) {
  const std::shared_ptr<Team> saved = team ? LocalPlayer().getTeamByID(team->teamID) : nullptr;
  if (saved)
    Select(saved);
  else
    SelectedTeam = team;
}

void TeamChooser::RemoveDeletedTeams(std::function<void()> then) {
  // This screen may be gone when the server answers, but the account must still be updated.
  std::vector<std::shared_ptr<Team>> deleted;
  std::ranges::copy_if(LocalPlayer().getAllTeams(), std::back_inserter(deleted), &Team::deleted);
  const auto done = std::make_shared<std::function<void()>>(std::move(then));
  const auto left = std::make_shared<std::size_t>(deleted.size());
  if (deleted.empty() && *done) (*done)();
  for (const auto& team : deleted) {
    QxTeam_RemoveTeamRequest request;
    request.teamID = team->teamID;
    CommsManager::Instance().Request(
        std::move(request), {}, Bound(&LocalPlayer(), [team, done, left](ResponseResult, auto* response) {
          if (response && response->success)
            LocalPlayer().removeTeam(team->teamID);
          else if (response)
            Logger::Error("Failed to remove team with ID: " + team->teamID.ToString() + "  name: " + team->getName());
          if (--*left == 0 && *done) (*done)();
        }));
  }
}

}  // namespace corvane
