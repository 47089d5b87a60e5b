#pragma once

#include "engine/Binding.h"

namespace engine {
class Image;
class Slider;
}  // namespace engine

namespace corvane {

/// Rotates while the game waits.
class BasicWaitingSpinner : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStep() override;

 protected:
  engine::Ref<engine::Image> waitingSpinner_;

 private:
  float speed_ = 10;
};

/// Also shows that it takes long, and the progress of downloads for screens.
class WaitingSpinner : public BasicWaitingSpinner {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnStep() override;

 private:
  void ShowPatience();
  void ShowDownload();

  engine::Ref<engine::SceneObject> ConnectionErrorText;
  engine::Ref<engine::Image> background;
  engine::Ref<engine::Slider> DownloadingSlider;
  engine::Ref<engine::SceneObject> DownloadingStatusText;
  engine::Color defaultColor;
  engine::Color defaultBackgroundColor_;
  float backgroundDarknessFactor = 2;
  float timeEnabled_ = 0;
};

}  // namespace corvane
