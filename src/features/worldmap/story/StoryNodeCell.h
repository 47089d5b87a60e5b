#pragma once

#include <memory>
#include <string>
#include <vector>

#include "features/launch/MissionLaunch.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class CharacterPortraitContainer;
class FestivalWidget;

/// A node of the story with its enemies, cost and the button for its launch screen.
class StoryNodeCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void SetNode(std::shared_ptr<StoryRegion> region, StoryRegion::Node node, int index);
  std::string GetNodeKey() const { return node_ ? node_->nodeKey : std::string(); }
  /// True for the last unlocked node, until the player has completed a difficulty.
  bool IsNodeNewlyUnlocked() const;
  /// Called by the button. Opens the launch screen if all conditions are fulfilled.
  void CheckRequirements();

 private:
  void ShowEnemies(const MissionXML& mission);
  void OpenMissionScreen();

  engine::Ref<engine::Text> titleText_, nameText_;
  // The second one is for completed nodes, if the template has it.
  engine::Ref<engine::Button> battleButton_, againButton_;
  engine::Ref<engine::SceneObject> lockedButton_, badge_, wonMark_;
  std::vector<engine::Ref<CharacterPortraitContainer>> enemyPortraits_;
  engine::Ref<engine::Image> endCapImage_;  // possible loot
  engine::Ref<FestivalWidget> widget_;

  std::shared_ptr<StoryRegion> region_;
  StoryRegion::Node node_;
  int index_ = 0;  // position in the difficulty
};

}  // namespace corvane
