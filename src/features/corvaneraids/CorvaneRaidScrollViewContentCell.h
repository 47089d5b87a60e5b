#pragma once

#include <functional>
#include <string>

#include "protocol/corvaneraids.h"
#include "ui/lists/ScrollViewContentCell.h"

namespace engine {
class Image;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class LeaderboardDataSource;

/// A floor with its boss, the fastest guilds and the available actions. Earlier bosses are defeated, later ones are
/// locked.
class CorvaneRaidScrollViewContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// `indexOffset` is relative to the current boss.
  void Init(int index, int indexOffset, const QxCorvaneRaid_RaidBoss& rboss, const std::string& bossName,
            std::function<void()> onRaidClick);
  /// Locks the floor for some time after the previous boss was defeated.
  void CheckLockout(const QxCorvaneRaid_RaidBoss& prevBoss);

 private:
  void SetIsLoading(bool isLoading);
  void SetPreviousWinners(const LeaderboardDataSource& board);
  void ShowLockout(std::int32_t secondsWhenFell);
  void SetLocked(bool locked);
  void ShowResults(const char* tab) const;
  void OnRaidClick();
  void OnRaidClickContinued();

  engine::Ref<engine::Text> floor_, health_, bossName_, previousWinners_, btnRaidText_;
  engine::Ref<engine::Slider> healthBar_;
  engine::Ref<engine::Image> bossPortrait_;
  engine::Ref<engine::SceneObject> iconLocked_, iconDefeated_, iconActive_, waitingSpinner_, hpRoot_;
  engine::Ref<engine::Button> btnRaid_, btnResult_, btnReward_;

  QxCorvaneRaid_RaidBoss rboss_;
  int indexOffset_ = 0;
  std::function<void()> onRaidClick_;
};

}  // namespace corvane
