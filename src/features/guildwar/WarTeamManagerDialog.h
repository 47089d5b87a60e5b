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

/// A team that is busy in the war, at a node or aboard an airship.
struct CommittedTeam {
  std::string nodeID;
  QxGukey airshipID = {};  ///< set for airships that travel or have arrived
};

/// A node that the player defends. The team can be removed.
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

/// The team can also be replaced.
class GuildWarTeamManagerContentCell final : public WarTeamManagerContentCell<FirstWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void AllowDeeds(bool allowed) override;
  engine::Ref<engine::Button> editButton_;
};

class GuildWar2TeamManagerContentCell final : public WarTeamManagerContentCell<SecondWar> {};

/// Shows either an airship or a node.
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

/// Lists the player's busy teams and the banners that they earn. Also shown to players who need an airship but have
/// none left.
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

/// Lists travelling airships first, then those that have arrived, then nodes.
class GuildWar2TeamManagerDialog final : public WarTeamManagerDialog<SecondWar> {
 public:
  void OnCreated() override;
};

/// Tells players that all airships are away, and shows what they do.
template <class War>
void ShowOutOfAirships();

}  // namespace corvane
