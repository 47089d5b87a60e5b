#pragma once

#include "features/worldmap/board/SpawnedRegion.h"
#include "ui/currency/CurrencyFullIndicator.h"

namespace corvane {

/// A rift on the board. Its picture opens the panel for explorations, and a mark shows completed ones.
class ExploreRegionController : public SpawnedRegion {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnDestroyed() override;

  void SetRegion(std::shared_ptr<ExploreRegion> region) override;
  void SetRegionButtonObject(engine::SceneObject* view) override;
  /// Destroys the previous one.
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

/// A rift covered by clouds until the story reaches the place named in settings.
class BasicUnlockableRiftRegionController : public ExploreRegionController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Shows the condition. The setting names a region of the story.
  static void ShowUnlockMessage(const std::string& title, const std::string& storyTunable);
  void ShowUnlockMessage(const std::string& title) const { ShowUnlockMessage(title, unlockStory_); }
  bool IsUnlocked() const { return isUnlocked_; }

 private:
  void CheckUnlockState();

  engine::Ref<engine::SceneObject> shroud_;
  std::string unlockStory_, unlockStoryDiff_;
  bool isUnlocked_ = false;
};

/// A rare rift. A dialog announces new ones.
class EpicRegionController final : public ExploreRegionController {
 public:
  void SetRegion(std::shared_ptr<ExploreRegion> region) override;

 private:
  void OnShowUnlock();
};

}  // namespace corvane
