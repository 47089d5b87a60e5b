#pragma once

#include "ui/screens/ScreenController.h"

namespace corvane {

class CurrencyPairControl;
class Dropdown;

/// Shows the common templates and widgets in all their states:
///   ./play --screen StyleSheet
class StyleSheet : public ScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void BeginScreen() override;

 private:
  engine::Ref<Dropdown> dropdown_;
  engine::Ref<CurrencyPairControl> price_;
};

}  // namespace corvane
