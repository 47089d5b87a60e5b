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

/// A floor of the hunt: its boss, who was fastest there, and what can be done. One is hunted now; those before it have
/// fallen, those behind it wait.
class CorvaneRaidScrollViewContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// The offset is that from the boss that is hunted now.
  void Init(int index, int indexOffset, const QxCorvaneRaid_RaidBoss& rboss, const std::string& bossName,
            std::function<void()> onRaidClick);
  /// The hunt goes on some time after the boss before it fell.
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
