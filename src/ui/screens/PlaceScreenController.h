#pragma once

#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

/// A place behind the map. Links open such places as the only screen, and from there, too, the way back is the map.
class PlaceScreenController : public ScreenController {
 public:
  bool OnBackButtonClicked() override {
    if (!IsRootScreen()) return ScreenController::OnBackButtonClicked();
    Director().ReplaceRootScreenWithKey("WorldMap");
    return false;
  }
};

}  // namespace corvane
