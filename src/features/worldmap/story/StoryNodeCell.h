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

/// A node of the story: who waits there, what it costs, and the way to its launch.
class StoryNodeCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void SetNode(std::shared_ptr<StoryRegion> region, StoryRegion::Node node, int index);
  std::string GetNodeKey() const { return node_ ? node_->nodeKey : std::string(); }
  /// The player has not won it yet, and nothing behind it.
  bool IsNodeNewlyUnlocked() const;
  /// The button: opens the launch screen, unless something stands against it.
  void CheckRequirements();

 private:
  void ShowEnemies(const MissionXML& mission);
  void OpenMissionScreen();

  engine::Ref<engine::Text> titleText_, nameText_;
  engine::Ref<engine::Button> battleButton_, againButton_;  // the latter for what is won already, if there is one
  engine::Ref<engine::SceneObject> lockedButton_, badge_, wonMark_;
  std::vector<engine::Ref<CharacterPortraitContainer>> enemyPortraits_;
  engine::Ref<engine::Image> endCapImage_;  // what is found here
  engine::Ref<FestivalWidget> widget_;

  std::shared_ptr<StoryRegion> region_;
  StoryRegion::Node node_;
  int index_ = 0;  // within the difficulty
};

}  // namespace corvane
