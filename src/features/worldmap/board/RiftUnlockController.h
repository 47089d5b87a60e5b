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

/// A place on the board that opens with the story. Until then it lies under clouds, and a tap says what opens it.
class RiftUnlockController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnDisabled() override;

  bool IsUnlocked() const { return unlocked_; }
  /// The tap on it.
  virtual void OnClick();

 protected:
  struct LockedTexts {
    std::string title, message;
  };
  virtual LockedTexts GetUnlockMessageAndTitle() const;
  /// Opens the place once the story is there. Only at first it also decides whether the clouds show.
  virtual void CheckUnlockState(bool isInit);
  /// The camera goes there, a dialog names what has opened, and the clouds part. The text may be a key.
  engine::Routine MoveToAndShowUnlock(std::string unlockText, std::string message = {});
  virtual void ExitShowUnlock();
  engine::Routine FadeShroud();

  /// The icon that the game's tables put over the place now.
  void RefreshIndicator();
  void ShowLocked(const LockedTexts& texts) const;

  engine::Ref<engine::Text> title;
  engine::Ref<engine::Text> lockedText;  ///< on the clouds: what opens it
  engine::Ref<engine::Button> riftOn, riftOff;
  engine::Ref<engine::SceneObject> shroud;
  engine::Ref<CurrencyFullIndicator> currencyFullIndicator;
  engine::Ref<FestivalWidget> festivalWidget;
  std::string onClickScreenKey;
  std::string gameDefStoryKeyUnlock, gameDefStoryDiffUnlock;  ///< tunables that name region and difficulty
  std::string indicatorLocation;                              ///< for indicators; empty: none
  bool unlocked_ = false;

 private:
  std::string fadeAnimationName_;
  float animationLength_ = 1;
  bool showingUnlocking_ = false;
  std::vector<Subscription> untilUnlocked_;
};

}  // namespace corvane
