#pragma once

#include "engine/Binding.h"
#include "engine/ui/Button.h"
#include "gamedata/ElementType.h"

namespace corvane {

/// Scrolls the screen's list to the entry of an element.
class ElementButton : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override {
    bind.Value("element", element, element, elementNames);
    bind.Value("index", index);
  }

  engine::Button& Button() const { return Object().GetOrAdd<engine::Button>(); }
  ElementType element = ElementType::Fire;
  std::int32_t index = 0;
};

}  // namespace corvane
