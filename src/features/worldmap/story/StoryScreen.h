#pragma once

#include "ui/ScreenController.h"

namespace corvane {

class StoryRegionView;

/// The furthest region of the story, as a screen of its own.
class StoryScreen : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  engine::Ref<StoryRegionView> storyRegionView_;
};

/// Screens and parts of the world map.
void RegisterWorldMap();

}  // namespace corvane
