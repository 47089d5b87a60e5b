#pragma once

#include <string>
#include <vector>

#include "features/guildwar/WarNodeContentCell.h"
#include "features/guildwar/events.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Slider;
}

namespace corvane {

/// How many nodes of a territory each guild holds, with a row for each guild.
class GuildWarTerritoryControlPortionBar final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// `row` is the guild's index in the war.
  void SetRow(std::size_t row, const QxGukey& guildID, const std::string& frameName, std::int32_t held,
              std::int32_t nodes);
  void HideRowsFrom(std::size_t row);

 private:
  std::vector<engine::Ref<engine::SceneObject>> territoryControlParents_;
  std::vector<engine::Ref<GuildInfoVis>> guildInfos_;
  std::vector<engine::Ref<engine::Slider>> controlSliders_;
  std::vector<engine::Ref<engine::Text>> controlAmountTexts_;
};

/// A territory and its nodes, kept up to date. The player's guild can build a fort in its own territories.
template <class War>
class WarTerritoryDialog : public ScreenDialogController, public CellsOf<typename War::NodeCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetTerritory(const std::string& territoryID);

 protected:
  const typename War::Territory* Territory() const;
  /// Updates everything except the nodes.
  virtual void Refresh(const typename War::Data& war, const typename War::Territory& territory);
  /// Asks the player to confirm, then sends the request. The result arrives as a push.
  template <class Request>
  void Buy(const char* tunable, const std::string& question, Request request, const char* success,
           GuildWarNews::Kind news);

  std::string territoryID_;

 private:
  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(typename War::NodeCell& cell, int index) override;

  void RefreshState();
  void ShowTerritory();
  void ShowShares(const typename War::Data& war, const typename War::Territory& territory);
  void BuildFort();

  engine::Ref<engine::Text> territoryNameText_, fortifyText_, generationRateText_;
  engine::Ref<engine::Button> fortifyButton_, undeadFortifyButton_;
  engine::Ref<engine::Button> claimTerritoryButton_;  ///< only in templates for testers
  engine::Ref<ScrollViewContentController> nodesScrollView_;
  engine::Ref<GuildWarTerritoryControlPortionBar> controlPortionBar_;
};

/// The guild can set a bounty on territories that it can attack.
class GuildWarTerritoryDialog final : public WarTerritoryDialog<FirstWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void Refresh(const GuildWarData& war, const QxGuildWar_Territory& territory) override;
  void SetBounty();
  engine::Ref<engine::Button> bountyButton_;
};

/// Also shows how many airships have arrived there, for each guild and for the player.
class GuildWar2TerritoryDialog final : public WarTerritoryDialog<SecondWar> {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  void Refresh(const GuildWar2Data& war, const QxGuildWar2_Territory& territory) override;
  engine::Ref<engine::Text> playerDeployedAirshipsCount_, guildDeployedAirshipsCounts_[3];
};

}  // namespace corvane
