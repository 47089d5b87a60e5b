#pragma once

#include "features/hud/EventButtonController.h"
#include "features/worldmap/board/RiftUnlockController.h"

namespace corvane {

/// The entrance to the path on the world map, with the next camp.
class POTAController final : public RiftUnlockController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override {
    RiftUnlockController::OnEnabled();
    UpdateProgressIndicator();
  }
  void OnClick() override;

 private:
  LockedTexts GetUnlockMessageAndTitle() const override;
  void RequestState();
  void UpdateProgressIndicator();

  engine::Ref<engine::SceneObject> potaProgessIndicator_;
  engine::Ref<engine::Text> potaProgessText_;
  bool requestingState_ = false;
};

/// The path's icon among the events at the edge of the screen.
class POTAButtonController final : public EventButtonController {
 public:
  static std::vector<std::string> PathIDs();

 private:
  Row GetDataRow() const override;
  std::string GetTimeSpanID() const override;
  Texts TextsOf(const Row& row) const override;
};

}  // namespace corvane
