#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {
class Button;
}

namespace corvane {

/// A page of the slideshow.
class LoginLoadingScreen : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void SetupButtons(std::function<void()> onNextPressed, std::function<void()> onPrevPressed);
  void ShowButtons(bool show);
  float GetWidth() const;

 private:
  engine::Ref<engine::Button> Next_;
  engine::Ref<engine::Button> Previous_;
  engine::Ref<engine::SceneObject> Bounds_;
};

/// Shows pages during a large download. They change automatically or with arrows.
class LoginSlideshow : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  /// Starts with the pages for new or returning players. Does nothing if it is running.
  void Show(bool isFirstLaunch);

 private:
  struct Page {
    std::string view;  // template of the page
    std::int32_t seconds;
  };
  int IndexAt(int distance) const;
  engine::Ref<LoginLoadingScreen> Make(int distance);
  void Refresh();
  engine::Routine TurnLater(double seconds);
  void Turn(int distance);
  engine::Routine Slide(int distance);

  float SlideSpeedInPixelsPerFrame_ = 25;
  std::vector<Page> pages_;
  int index_ = 0;
  engine::Ref<LoginLoadingScreen> previous_, current_, next_;
};

}  // namespace corvane
