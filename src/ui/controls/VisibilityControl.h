#pragma once

#include "engine/scene/Component.h"

namespace corvane {

/// Decides whether something on its object, such as a badge, can be visible.
class VisibilityControl : public engine::Component {
 public:
  virtual bool IsVisible() const = 0;
};

}  // namespace corvane
