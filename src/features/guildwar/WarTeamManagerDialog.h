#pragma once

#include <string>

#include "features/guildwar/WarTeamContentCell.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Button;
}

namespace corvane {

class GuildWar2AirshipManagerContentCell;

/// A team that the war keeps busy: at a node, or aboard an airship.
struct CommittedTeam {
  std::string nodeID;
  QxGukey airshipID = {};  ///< of one on its way or at its aim
};

/// A node that the player defends. Its team can be taken off.
template <class War>
class WarTeamManagerContentCell : public WarTeamContentCell<War> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void configure(const CommittedTeam& team);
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

class GuildWar2TeamManagerContentCell final : public WarTeamManagerContentCell<SecondWar> {};

/// Either an airship or a node.
class GuildWar2TeamManagerCellContainer final : public ScrollViewContentCell,
                                                public IScrollViewCellTimeSensitiveContent {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void configure(const CommittedTeam& team);
  void UpdateTimeSensitiveContent() override;

 private:
  engine::Ref<GuildWar2AirshipManagerContentCell> airshipTaskCell_;
  engine::Ref<GuildWar2TeamManagerContentCell> teamCell_;
};

/// What of the player's is bound by the war, and what it earns. Also shown to who wants to fight and has no airship
/// left.
template <class War>
class WarTeamManagerDialog : public ScreenDialogController,
                             public ItemsOf<typename War::TeamManagerCell, CommittedTeam> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;
  void SetOutOfAirshipsTitle();

 protected:
  void Refresh();

 private:
  void Show(typename War::TeamManagerCell& cell, const CommittedTeam& team) override { cell.configure(team); }

  engine::Ref<engine::Text> title_, totalBannersEarningText_;
  engine::Ref<ScrollViewContentController> scrollView_;
};

class GuildWarTeamManagerDialog final : public WarTeamManagerDialog<FirstWar> {};

/// Airships that travel stand first, then those that wait at a territory.
class GuildWar2TeamManagerDialog final : public WarTeamManagerDialog<SecondWar> {
 public:
  void OnCreated() override;
};

/// "All airships are away": here is what they do.
template <class War>
void ShowOutOfAirships();

}  // namespace corvane
