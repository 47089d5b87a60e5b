#pragma once

#include "ui/screens/ScreenController.h"

namespace corvane {

/// Shows all icons of the main screens, including those that are still locked:
///   ./play --screen StyleSheetHud
class StyleSheetHud : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  engine::Ref<engine::SceneObject> left_, right_, bottom_;
};

}  // namespace corvane
