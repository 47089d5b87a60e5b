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

/// A territory on the board of a war: its name, who holds how much of it, and what the guilds have done there.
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
  engine::Ref<engine::SceneObject> airshipObject_;  // the player defends something there
  engine::Ref<SegmentedBar> segmentedControlBar_;
};

/// The land over which guilds fight, behind the screen of their war. Its template places the territories, all of them
/// in one layer, whose middle is that of the lines, too.
template <class War>
class WarBoard : public engine::Component {
 public:
  /// The one of the process, which outlives the screen.
  static KeptBoard& Kept();

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { InitTerritories(); }
  void OnStarted() override { MoveCameraToHome(); }

 protected:
  /// The whole war, when it is new or the board shows again.
  virtual void InitTerritories();
  engine::Vec2 PositionOf(std::string_view territoryID) const;  ///< the middle of the board for one that it lacks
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
/// When a guild takes a node, an airship flies there.
class GuildWarBoard final : public WarBoard<FirstWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

 private:
  void OnNodeAttacked(const GuildWarNodeAttackedMessage& event);

  engine::Ref<engine::SceneObject> airshipsLayerObject_;
  engine::Prototype<GuildWarBoardAirship> boardAirshipTemplate_;
};

/// It also tells how many of the player's airships have arrived.
class GuildWar2TerritoryObject final : public WarTerritoryObject<SecondWar> {
 public:
  void Bind(engine::Binding& bind) override;
  void SetTerritoryInfo(const QxGuildWar2_Territory& territory) override;

 private:
  engine::Ref<engine::SceneObject> playerDeployedAirshipsCountParent_;
  engine::Ref<engine::Text> playerDeployedAirshipsCount_;
};

/// Airships fly over it.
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
