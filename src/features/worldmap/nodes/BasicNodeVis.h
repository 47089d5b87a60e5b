#pragma once

#include <functional>
#include <memory>

#include "battle/flow/MissionType.h"
#include "engine/Binding.h"
#include "features/launch/MissionLaunch.h"
#include "features/worldmap/regions/DailyRegion.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class SpriteSheetImage;

/// The button of a node in temples, dungeons, hero events and co-op dungeons: the way to its launch.
class BasicNodeVis : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  struct Setup {
    std::shared_ptr<DailyRegion> region;
    DailyRegion::Node node;  ///< null: none
    bool unlocked = false;
    bool attempted = false;  ///< otherwise it is marked as new
    bool isRaidable = false;
    MissionType missionType = MissionType::Unknown;
    std::string currencyKey = {};  ///< that the node costs
  };
  virtual void SetUp(Setup setup);
  void SetLevelNumber(std::int32_t floor, bool showFloor);
  std::string GetNodeKey() const { return setup_.node ? setup_.node->nodeKey : std::string(); }

  bool IsUnlocked() const { return setup_.unlocked; }
  /// By the name of a sprite; that of the locked one ends with "_off".
  void SetPictures(const std::string& spriteName);
  /// Marked among others; nothing happens without such a mark.
  void SetSelected(bool selected);
  /// What a tap does instead of going to the launch.
  std::function<void()> onTapped;

  /// Goes to the launch, also on behalf of others.
  virtual void OnNodeClicked();

 protected:
  virtual bool CheckRequirements();
  /// Under which the order of attacks is remembered.
  virtual std::string GetLastUsedAttackerOrderID() const;
  /// With requirements, only such heroes are let in.
  virtual void OpenMissionScreen(HeroRequirements requirements = {});
  // The player has chosen a team; the button may go meanwhile. See NodeBattle and NodeRaid.
  virtual void BeginRaid(const MissionLaunchScreenResult& launch) = 0;
  virtual void BeginBattle(const MissionLaunchScreenResult& launch) = 0;

  Setup setup_;
  engine::Ref<engine::Text> levelNumberText;
  engine::Ref<engine::Button> button;
  engine::Ref<engine::SceneObject> newBadge, lockedVis, effects, selectedVis;
  engine::Ref<SpriteSheetImage> unlockedImage, lockedImage;
};

}  // namespace corvane
