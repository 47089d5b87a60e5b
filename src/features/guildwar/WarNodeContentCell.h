#pragma once

#include "features/guildwar/WarTeamContentCell.h"

namespace engine {
class Image;
}

namespace corvane {

class GuildInfoVis;
class PlayerInfoPanel;

/// A node of a territory with its holder or guards and the player's options.
template <class War>
class WarNodeContentCell : public WarTeamContentCell<War> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void configure(const typename War::Node& node, int nodeNumber);

 protected:
  void OnBattleClicked();
  engine::Ref<engine::Button> battleButton_;

 private:
  void ShowGuards(const typename War::Node& node);
  void ShowHolder(const typename War::Node& node);

  engine::Ref<engine::Text> nodeNumberText_, bannerDefenseText_;
  engine::Ref<PlayerInfoPanel> playerInfoPanel_;
  engine::Ref<GuildInfoVis> guildInfoVis_;
  engine::Ref<engine::SceneObject> bannerDefenseObj_;
  engine::Ref<engine::Image> background_;  // in the colour of the guild that holds the node
};

/// Members can choose defenders for the nodes of their guild.
class GuildWarNodeContentCell final : public WarNodeContentCell<FirstWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void AllowDeeds(bool allowed) override;
  engine::Ref<engine::Button> defenseButton_;
};

/// If the player cannot attack, an airship can travel there first.
class GuildWar2NodeContentCell final : public WarNodeContentCell<SecondWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void configure(const QxGuildWar2_Node& node, int nodeNumber);

 private:
  bool IsClosed(const WarTimes& times) const override { return !times.inBattlePhase(); }
  void AllowDeeds(bool allowed) override;
  engine::Ref<engine::Button> deployButton_;
  engine::Ref<engine::Text> healthText_;  // total health of the defenders
};

}  // namespace corvane
