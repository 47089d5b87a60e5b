#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"
#include "engine/Routine.h"
#include "foundation/EventManager.h"
#include "ui/currency/CurrencyFullIndicator.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

class FestivalWidget;

/// A place on the board that the story unlocks. Before that, clouds cover it, and a tap shows the condition.
class RiftUnlockController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override { RefreshIndicator(); }
  void OnDisabled() override;

  bool IsUnlocked() const { return unlocked_; }
  /// Called after a tap.
  virtual void OnClick();

 protected:
  struct LockedTexts {
    std::string title, message;
  };
  virtual LockedTexts GetUnlockMessageAndTitle() const;
  /// Unlocks the place if the condition is fulfilled. With `isInit` it also decides whether the clouds are visible.
  virtual void CheckUnlockState(bool isInit);
  /// Moves the camera to the place, shows a dialog and removes the clouds. The text can be a localisation key.
  engine::Routine MoveToAndShowUnlock(std::string unlockText, std::string message = {});
  virtual void ExitShowUnlock();
  engine::Routine FadeShroud();

  /// Shows the current icon from the table of indicators.
  void RefreshIndicator();
  void ShowLocked(const LockedTexts& texts) const;

  engine::Ref<engine::Text> title;
  engine::Ref<engine::Text> lockedText;  ///< shows the condition on the clouds
  engine::Ref<engine::Button> riftOn, riftOff;
  engine::Ref<engine::SceneObject> shroud;
  engine::Ref<CurrencyFullIndicator> currencyFullIndicator;
  engine::Ref<FestivalWidget> festivalWidget;
  std::string onClickScreenKey;
  std::string gameDefStoryKeyUnlock, gameDefStoryDiffUnlock;  ///< settings with region and difficulty
  std::string indicatorLocation;                              ///< place in the table of indicators, or empty
  bool unlocked_ = false;

 private:
  std::string fadeAnimationName_;
  float animationLength_ = 1;
  bool showingUnlocking_ = false;
  std::vector<Subscription> untilUnlocked_;
};

}  // namespace corvane
