#pragma once

#include <memory>

#include "features/worldmap/nodes/BasicNodeVis.h"
#include "ui/screens/ScreenController.h"

namespace engine {
class Text;
}

namespace corvane {

class CoopRegion;
class CoopRegionCell;
class TempleDifficultySelector;

/// The button of a floor. A tap creates a room for it.
class CoopNodeVis final : public BasicNodeVis {
  void OpenMissionScreen(HeroRequirements requirements) override;
  void BeginRaid(const MissionLaunchScreenResult&) override {}
  void BeginBattle(const MissionLaunchScreenResult&) override {}
};

/// "TempleCoop2vBoss_new": the current co-op dungeon, for battles with a partner and raids with an ally's team.
/// "TempleCoop2vBoss" has no raids and shows all floors in a row.
class CoopRegionsView final : public ScreenController {
 public:
  static void Open();
  /// Returns true if it was on top.
  static bool CloseIfOnTop();

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

  /// Creates a room for a floor. Floors start at 0.
  void Enter(std::int32_t floor);

 private:
  void Refresh();
  /// Returns true if the player has a guild and this mode is available. Otherwise tells the player.
  bool MayLaunch(bool isUnderRepair, const std::string& repairTexts);
  bool MayEnter();
  void OnLaunchSyncButtonClick();
  void OnLaunchAsyncButtonClick();

  engine::Ref<engine::Text> launchSyncButtonText_, launchAsyncButtonText_;
  engine::Ref<TempleDifficultySelector> difficultySelector_;
  std::vector<engine::Ref<CoopNodeVis>> floors_;
  engine::Ref<CoopRegionCell> regionCell_;
  std::shared_ptr<CoopRegion> region_;  // null if no dungeon is open
  std::int32_t floorsDefeated_ = -1, floorsAttempted_ = -1;
  bool undead_ = false;  // the dungeon has closed; the next one needs a new screen
};

}  // namespace corvane
