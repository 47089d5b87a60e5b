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

/// A floor, in screens that show all of them: a tap opens a room for it.
class CoopNodeVis final : public BasicNodeVis {
  void OpenMissionScreen(HeroRequirements requirements) override;
  void BeginRaid(const MissionLaunchScreenResult&) override {}
  void BeginBattle(const MissionLaunchScreenResult&) override {}
};

/// "TempleCoop2vBoss_new": the dungeon for two that is open, and both ways in: with a partner, floor by floor, or with
/// an ally's team. "TempleCoop2vBoss" has no allies, and its floors in a row.
class CoopRegionsView final : public ScreenController {
 public:
  static void Open();
  /// Whether it was there.
  static bool CloseIfOnTop();

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void BeginScreen() override;

 private:
  void Refresh();
  /// In a guild, and not under repair; otherwise the player is told.
  bool MayLaunch(bool isUnderRepair, const std::string& repairTexts);
  void OnLaunchSyncButtonClick();
  void OnLaunchAsyncButtonClick();

  engine::Ref<engine::Text> launchSyncButtonText_, launchAsyncButtonText_;
  engine::Ref<TempleDifficultySelector> difficultySelector_;
  std::vector<engine::Ref<CoopNodeVis>> floors_;
  engine::Ref<CoopRegionCell> regionCell_;
  std::shared_ptr<CoopRegion> region_;  // null: none is open
  std::int32_t floorsDefeated_ = -1, floorsAttempted_ = -1;
  bool undead_ = false;  // its dungeon has closed: the next one needs another screen
};

}  // namespace corvane
