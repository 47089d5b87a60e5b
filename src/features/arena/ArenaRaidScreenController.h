#pragma once

#include "features/raids/RaidScreenController.h"
#include "protocol/pvp.h"

namespace corvane {

class CharacterPortraitContainer;
class PlayerInfoPanel;

/// A battle of a raid in the arena. Whom it was against shows when it is over.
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

/// "ArenaRaid": the same as for other raids, but nothing is sold.
class ArenaRaidScreenController final : public RaidScreenController {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  std::string TitleKey() const override { return "worldMap_Arena"; }
  bool BringsThingsToSell() const override { return false; }
  void ConfigureCellForIndex(RaidScrollViewContentCell& cell, int index) override;
  /// Who is no longer the player's is shown as the arena remembers the team.
  void SetUpHeros(bool showResults) override;
};

}  // namespace corvane
