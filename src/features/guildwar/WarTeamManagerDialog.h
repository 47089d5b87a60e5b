#pragma once

#include <string>

#include "features/guildwar/WarTeamContentCell.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
}

namespace corvane {

/// A node that the player defends. Its team can be taken off.
template <class War>
class WarTeamManagerContentCell : public WarTeamContentCell<War> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void configure(const std::string& nodeID);
  void OnContentCellSelected() override;  ///< opens its territory

 protected:
  void AllowDeeds(bool allowed) override;

 private:
  void RemoveTeam() const;

  engine::Ref<engine::Text> territoryNameText_;
  engine::Ref<engine::Button> removeTeamButton_;
};

/// Others can take its place there.
class GuildWarTeamManagerContentCell final : public WarTeamManagerContentCell<FirstWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void AllowDeeds(bool allowed) override;
  engine::Ref<engine::Button> editButton_;
};

/// What of the player's is bound by the war, and what it earns. Also shown to who wants to fight and has no airship
/// left.
template <class War>
class WarTeamManagerDialog : public ScreenDialogController, public ItemsOf<typename War::TeamManagerCell, std::string> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void SetOutOfAirshipsTitle();

 private:
  void Show(typename War::TeamManagerCell& cell, const std::string& nodeID) override { cell.configure(nodeID); }
  void Refresh();

  engine::Ref<engine::Text> title_, totalBannersEarningText_;
  engine::Ref<ScrollViewContentController> scrollView_;
};

class GuildWarTeamManagerDialog final : public WarTeamManagerDialog<FirstWar> {};

/// "All airships are away": here is what they do.
template <class War>
void ShowOutOfAirships();

}  // namespace corvane
