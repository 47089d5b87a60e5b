#pragma once

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/Binding.h"
#include "features/guildwar/GuildWar2DeployingAirship.h"
#include "features/guildwar/WarMarkers.h"
#include "features/guildwar/events.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class KeptBoard;
class SegmentedBar;

/// A territory on the board of a war: its name, the shares of the guilds, its fort and bounties.
template <class War>
class WarTerritoryObject : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  std::string territoryDisplayID;
  virtual void SetTerritoryInfo(const typename War::Territory& territory);

 private:
  void ShowHolders(const typename War::Territory& territory);

  engine::Ref<engine::Image> bannerImage_, fortificationImage_, fortificationColorImage_, bountyImage_;
  engine::Ref<engine::Text> territoryName_;
  engine::Ref<engine::SceneObject> airshipObject_;  // shown if the player defends a node there
  engine::Ref<SegmentedBar> segmentedControlBar_;
};

/// The board behind the screen of a war. Its template places all territories in one layer. The layer of the lines must
/// have the same centre.
template <class War>
class WarBoard : public engine::Component {
 public:
  /// Outlives the screen.
  static KeptBoard& Kept();

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { InitTerritories(); }
  void OnStarted() override { MoveCameraToHome(); }

 protected:
  /// Shows the whole war. Called when the war was refreshed or the board appears.
  virtual void InitTerritories();
  engine::Vec2 PositionOf(std::string_view territoryID) const;  ///< the centre of the board if it lacks the territory
  engine::Vec2 HomeOf(std::int32_t guildIndex) const;           ///< likewise

 private:
  struct Line {
    std::string from, to;
    engine::Ref<GuildWarLineScript> line;
  };
  void MoveCameraToHome() const;
  void UpdateSingleTerritory(const std::string& territoryID);
  void DrawLines();
  void RecolorLines();

  engine::Ref<engine::SceneObject> lineLayerObject_;
  engine::Prototype<GuildWarLineScript> lineTemplate_;
  std::map<std::string, engine::Ref<WarTerritoryObject<War>>, std::less<>> territories_;
  std::vector<engine::Ref<GuildWarGuildObject>> guilds_;
  std::vector<Line> lines_;
  engine::Vec2 home_;  // of the player's guild
};

class GuildWarTerritoryObject final : public WarTerritoryObject<FirstWar> {};
/// Shows an airship flying to each node that a guild takes.
class GuildWarBoard final : public WarBoard<FirstWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void OnNodeAttacked(const GuildWarNodeAttackedMessage& event);

  engine::Ref<engine::SceneObject> airshipsLayerObject_;
  engine::Prototype<GuildWarBoardAirship> boardAirshipTemplate_;
};

/// Also shows how many of the player's airships have arrived.
class GuildWar2TerritoryObject final : public WarTerritoryObject<SecondWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void SetTerritoryInfo(const QxGuildWar2_Territory& territory) override;

 private:
  engine::Ref<engine::SceneObject> playerDeployedAirshipsCountParent_;
  engine::Ref<engine::Text> playerDeployedAirshipsCount_;
};

/// Shows travelling airships.
class GuildWar2Board final : public WarBoard<SecondWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void InitTerritories() override;
  void RefreshDeployingAirships();

  engine::Ref<engine::SceneObject> airshipsLayerObject_;
  engine::Prototype<GuildWar2DeployingAirship> deployingAirshipTemplate_;
  std::unordered_map<QxGukey, engine::Ref<GuildWar2DeployingAirship>> deployingAirships_;
};

}  // namespace corvane
