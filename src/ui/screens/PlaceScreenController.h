#pragma once

#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

/// A screen that belongs to a place of the map. The back button always leads to the map, even if a link opened it as
/// the only screen.
class PlaceScreenController : public ScreenController {
 public:
  bool OnBackButtonClicked() override {
    if (!IsRootScreen()) return ScreenController::OnBackButtonClicked();
    Director().ReplaceRootScreenWithKey("WorldMap");
    return false;
  }
};

}  // namespace corvane
