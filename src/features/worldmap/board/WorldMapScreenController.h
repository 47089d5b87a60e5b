#pragma once

#include <functional>
#include <string>

#include "ui/ScreenController.h"

namespace corvane {

class StoryRegionView;

/// "WorldMap": the screen over the board, where everything begins.
class WorldMapScreenController : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;
  void ScreenDidAppear() override;
  void ScreenWillDisappear() override;
  bool OnBackButtonClicked() override;
  void NavigateToSubscene(const std::string& subsceneID, const std::string& extraData,
                          std::function<void()> onDone) override;

 private:
  engine::Ref<StoryRegionView> storyRegionView;
};

}  // namespace corvane
