#pragma once

#include "features/raids/RaidScreenController.h"
#include "protocol/pvp.h"

namespace corvane {

class CharacterPortraitContainer;
class PlayerInfoPanel;

/// A battle of an arena raid. The opponent is shown when it is over.
class ArenaRaidScrollViewContentCell final : public RaidScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void SetOpponent(const QxPVP_ArenaOpponent& opponent);
  void Refresh() override;

 private:
  engine::Ref<PlayerInfoPanel> opponent_;
  engine::Ref<engine::SceneObject> opponentContainer_, victory_;
  std::vector<engine::Ref<CharacterPortraitContainer>> opponentCharacters_;
};

/// "ArenaRaid": like the screen of other raids, but without loot to sell.
class ArenaRaidScreenController final : public RaidScreenController {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  std::string TitleKey() const override { return "worldMap_Arena"; }
  bool BringsThingsToSell() const override { return false; }
  void ConfigureCellForIndex(RaidScrollViewContentCell& cell, int index) override;
  /// Heroes that the player no longer owns are shown from the arena's record of the team.
  void SetUpHeros(bool showResults) override;
};

}  // namespace corvane
