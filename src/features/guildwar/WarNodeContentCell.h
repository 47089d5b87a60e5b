#pragma once

#include <memory>
#include <string>
#include <vector>

#include "features/guildwar/Wars.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class CharacterPortraitContainer;
class GuildInfoVis;
class PlayerInfoPanel;
struct MissionXML;

/// A node of a territory: who holds or guards it, and what the player can do about it. What arrives late is shown only
/// if the row is still about the same node.
template <class War>
class WarNodeContentCell : public ScrollViewContentCell, public IScrollViewCellTimeSensitiveContent {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void configure(const typename War::Node& node, int nodeNumber);
  void UpdateTimeSensitiveContent() override;

 private:
  const typename War::Node* Shown() const;
  void ShowGuards(const typename War::Node& node);
  void ShowHolder(const typename War::Node& node);
  void LoadTeam(const typename War::Node& node);
  void ShowTeam();

  std::string nodeID_;
  std::shared_ptr<const MissionXML> missionXML_;  // of a node that nobody holds
  std::int32_t shownSeconds_ = -1;
  engine::Ref<engine::Text> nodeNumberText_, bannerDefenseText_, attackedInText_, bannersText_;
  std::vector<engine::Ref<CharacterPortraitContainer>> characterPortraits_;
  engine::Ref<engine::Button> battleButton_, defenseButton_;
  engine::Ref<PlayerInfoPanel> playerInfoPanel_;
  engine::Ref<GuildInfoVis> guildInfoVis_;
  engine::Ref<engine::SceneObject> bannerDefenseObj_;
  engine::Ref<engine::Image> background_;  // in the holder's colour
};

class GuildWarNodeContentCell final : public WarNodeContentCell<FirstWar> {};

}  // namespace corvane
