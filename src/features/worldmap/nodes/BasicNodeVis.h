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

/// The button of a node in temples, dungeons, hero events and co-op dungeons. Opens its launch screen.
class BasicNodeVis : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  struct Setup {
    std::shared_ptr<DailyRegion> region;
    DailyRegion::Node node;  ///< null if there is none
    bool unlocked = false;
    bool attempted = false;  ///< if false, it is marked as new
    bool isRaidable = false;
    MissionType missionType = MissionType::Unknown;
    std::string currencyKey = {};  ///< currency for its battles
  };
  virtual void SetUp(Setup setup);
  void SetLevelNumber(std::int32_t floor, bool showFloor);
  std::string GetNodeKey() const { return setup_.node ? setup_.node->nodeKey : std::string(); }

  bool IsUnlocked() const { return setup_.unlocked; }
  /// The sprite of a locked node has "_off" at its end.
  void SetPictures(const std::string& spriteName);
  /// Does nothing if the template has no mark.
  void SetSelected(bool selected);
  /// Replaces the launch screen as the action of a tap.
  std::function<void()> onTapped;

  /// Opens the launch screen. Also called by other code.
  virtual void OnNodeClicked();

 protected:
  virtual bool CheckRequirements();
  /// Identifies the stored order of attacks.
  virtual std::string GetLastUsedAttackerOrderID() const;
  /// Only heroes that fulfil the requirements are allowed.
  virtual void OpenMissionScreen(HeroRequirements requirements = {});
  // Called after the player has chosen a team. The button may be destroyed afterwards, see NodeBattle and NodeRaid.
  virtual void BeginRaid(const MissionLaunchScreenResult& launch) = 0;
  virtual void BeginBattle(const MissionLaunchScreenResult& launch) = 0;

  Setup setup_;
  engine::Ref<engine::Text> levelNumberText;
  engine::Ref<engine::Button> button;
  engine::Ref<engine::SceneObject> newBadge, lockedVis, effects, selectedVis;
  engine::Ref<SpriteSheetImage> unlockedImage, lockedImage;
};

}  // namespace corvane
