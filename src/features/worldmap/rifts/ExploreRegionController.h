#pragma once

#include "features/worldmap/board/SpawnedRegion.h"
#include "ui/currency/CurrencyFullIndicator.h"

namespace corvane {

/// A rift on the board: its picture, which opens the panel of explorations, and a sign that it has been explored.
class ExploreRegionController : public SpawnedRegion {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnDestroyed() override;

  void SetRegion(std::shared_ptr<ExploreRegion> region) override;
  void SetRegionButtonObject(engine::SceneObject* view) override;
  /// Destroys the one before.
  void SetBillboard(RiftRegionBillboard& billboard) override;
  void onButtonClicked() override;

 protected:
  engine::Ref<CurrencyFullIndicator> currencyFullIndicator;

 private:
  void ConfigureForState();

  engine::Ref<engine::SceneObject> unexploredSign_, exploredSign_;
  engine::Ref<engine::SceneObject> billboard_;
  Subscription regionUpdated_;
};

/// A rift that lies under clouds until the story has come to a place, which tunables name.
class BasicUnlockableRiftRegionController : public ExploreRegionController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Says what opens it. The tunable names a region of the story.
  static void ShowUnlockMessage(const std::string& title, const std::string& storyTunable);
  void ShowUnlockMessage(const std::string& title) const { ShowUnlockMessage(title, unlockStory_); }
  bool IsUnlocked() const { return isUnlocked_; }

 private:
  void CheckUnlockState();

  engine::Ref<engine::SceneObject> shroud_;
  std::string unlockStory_, unlockStoryDiff_;
  bool isUnlocked_ = false;
};

/// One of the rarer rifts. When it is new, a dialog tells of it.
class EpicRegionController final : public ExploreRegionController {
 public:
  void SetRegion(std::shared_ptr<ExploreRegion> region) override;

 private:
  void OnShowUnlock();
};

}  // namespace corvane
