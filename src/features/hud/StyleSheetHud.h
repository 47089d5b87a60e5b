#pragma once

#include "ui/screens/ScreenController.h"

namespace corvane {

/// All icons that features add to the main screens, also those that the story has yet to open:
/// `./play --screen StyleSheetHud`.
class StyleSheetHud : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  engine::Ref<engine::SceneObject> left_, right_, bottom_;
};

}  // namespace corvane
