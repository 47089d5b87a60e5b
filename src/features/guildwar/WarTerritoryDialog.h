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

/// How many of a territory's nodes each guild holds, one row a guild.
class GuildWarTerritoryControlPortionBar final : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// The guild's number in the war says which row.
  void SetRow(std::size_t row, const QxGukey& guildID, const std::string& frameName, std::int32_t held,
              std::int32_t nodes);
  void HideRowsFrom(std::size_t row);

 private:
  std::vector<engine::Ref<engine::SceneObject>> territoryControlParents_;
  std::vector<engine::Ref<GuildInfoVis>> guildInfos_;
  std::vector<engine::Ref<engine::Slider>> controlSliders_;
  std::vector<engine::Ref<engine::Text>> controlAmountTexts_;
};

/// A territory with its nodes. The player's guild can build a fort on its own. It follows what happens there.
template <class War>
class WarTerritoryDialog : public ScreenDialogController, public CellsOf<typename War::NodeCell> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetTerritory(const std::string& territoryID);

 protected:
  const typename War::Territory* Territory() const;
  /// All but the nodes, with what the war knows of it now.
  virtual void Refresh(const typename War::Data& war, const typename War::Territory& territory);
  /// Asks the player, and then the server. What it brings comes as a push.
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
  engine::Ref<engine::Button> claimTerritoryButton_;  ///< for testers, whose templates may have it
  engine::Ref<ScrollViewContentController> nodesScrollView_;
  engine::Ref<GuildWarTerritoryControlPortionBar> controlPortionBar_;
};

/// The guild can set a bounty on what it can attack.
class GuildWarTerritoryDialog final : public WarTerritoryDialog<FirstWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void Refresh(const GuildWarData& war, const QxGuildWar_Territory& territory) override;
  void SetBounty();
  engine::Ref<engine::Button> bountyButton_;
};

/// It tells how many airships have arrived there, of each guild and of the player's.
class GuildWar2TerritoryDialog final : public WarTerritoryDialog<SecondWar> {
 public:
  void Bind(engine::Binding& bind) override;

 private:
  void Refresh(const GuildWar2Data& war, const QxGuildWar2_Territory& territory) override;
  engine::Ref<engine::Text> playerDeployedAirshipsCount_, guildDeployedAirshipsCounts_[3];
};

}  // namespace corvane
