/*
 * Extends the generic unlock logic with what is special about a story island: its condition, the
 * text for it, the reaction to a tap, and the stars and badge.
 */
#pragma once

#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

class RiftRegionBillboard;
class StoryRegion;

/// An island of the story. Stars show the completed difficulties, and a tap opens its nodes.
class StoryRegionController : public RiftUnlockController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  // Needs the stars and the lock state that OnCreated prepares.
  void OnStarted() override { CheckProgress(); }

  const std::string& storyKey() const { return storyKey_; }
  void OnClick() override;

 protected:
  void CheckUnlockState(bool isInit) override;
  LockedTexts GetUnlockMessageAndTitle() const override;

 private:
  std::shared_ptr<StoryRegion> Region() const;
  void MakeStars();
  void CheckProgress();
  engine::Routine MoveToAndOpenDialog();

  std::string storyKey_;
  // Orthographic size for the move after a tap; 0 keeps the current one.
  std::int32_t zoomInLevel_ = 450;
  engine::Ref<RiftRegionBillboard> billBoard_;
  engine::Ref<engine::SceneObject> badge_, starContainer_, extraImagery_;
  engine::Prototype<engine::Image> starPrefab_;
  // Index equals the row in storyDifficultyData.
  std::vector<engine::Ref<engine::Image>> stars_;
};

}  // namespace corvane
