#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/Pointer.h"
#include "features/heroes/CharacterSorter.h"
#include "foundation/QxGukey.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Image;
}

namespace corvane {

class BattleEntity;
class Character;
class CharacterPortraitContainer_CharacterChooser;
class Dropdown;
class Team;

/// A saved team with its name and heroes, and a menu to rename or delete it.
class TeamPortraitContentCell : public ScrollViewContentCell, public engine::FocusListener {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnDisabled() override { SetTeamContextMenuActive(false); }
  void OnFocusLost() override { SetTeamContextMenuActive(false); }

  void SetTeam(std::shared_ptr<Team> team, const std::vector<QxGukey>& busyCharacterIDs);
  /// The menu covers the heroes until the player taps elsewhere.
  void SetTeamContextMenuActive(bool active);

 private:
  void SetIsDeleted(bool deleted);
  void Rename();

  std::shared_ptr<Team> team_;
  engine::Ref<engine::Text> nameLabel_;
  std::vector<engine::Ref<CharacterPortraitContainer_CharacterChooser>> characterPortraits_;
  engine::Ref<engine::SceneObject> charsPanel_, busyImage_, teamContextMenu_, teamDeletedOverlay_;
  engine::Ref<engine::Button> teamContextMenuButton_, deleteButton_, renameButton_, undoDeleteTeamButton_;
};

/// The player's saved teams. Deleted teams stay visible and can be restored until `RemoveDeletedTeams` is called.
class TeamChooser : public engine::Component, public ItemsOf<TeamPortraitContentCell, std::shared_ptr<Team>> {
 public:
  /// Receives the selected team, after the equipment of its heroes is loaded.
  using TeamSelectFunc = std::function<void(const std::shared_ptr<Team>& team)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { needsRefresh_ = true; }
  void OnLateStep() override;

  /// In edit mode, the first row is an empty team with an empty key, for creating a new team.
  void init(TeamSelectFunc func, bool editMode = false);
  /// Teams with any of these heroes cannot be selected.
  void setBusyCharacterIDs(std::vector<QxGukey> busyCharacterIDs);
  /// Receives the first busy hero of a tapped team.
  void SetSelectWhenBusyFunc(std::function<void(const Character& hero)> func) { selectWhenBusy_ = std::move(func); }
  std::shared_ptr<Team> SelectedTeam;
  /// Selects a saved team, unless one of its heroes is busy. Null clears the selection.
  void forceSelectTeam(const std::shared_ptr<Team>& team);
  /// Takes effect at the end of the frame.
  void refresh() { needsRefresh_ = true; }

  /// Deletes the marked teams on the server, then locally.
  static void RemoveDeletedTeams(std::function<void()> then = {});

 private:
  void Show(TeamPortraitContentCell& cell, const std::shared_ptr<Team>& team) override;
  void Selected(const std::shared_ptr<Team>& team) override;
  void Select(const std::shared_ptr<Team>& team);
  /// Returns the first one, or null.
  const BattleEntity* BusyHeroOf(const Team& team) const;
  void SetSorter(TeamSorter sorter);

  TeamSelectFunc teamSelectFunc_;
  std::function<void(const Character& hero)> selectWhenBusy_;
  std::vector<QxGukey> busyCharacterIDs_;
  TeamSorter sorter_{TeamSorter::SortTeamByName};
  std::shared_ptr<Team> emptyTeam_;  // first row in edit mode
  bool needsRefresh_ = false;

  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<Dropdown> sortStyleDropdown_;
  engine::Ref<engine::Button> sortDirectionButton_, editTeamsButton_;
  engine::Ref<engine::Image> sortDirectionImage_;
};

}  // namespace corvane
