#pragma once

#include "engine/scene/Component.h"

namespace corvane {

/// Says whether what belongs to its object, such as a badge, may show.
class VisibilityControl : public engine::Component {
 public:
  virtual bool IsVisible() const = 0;
};

}  // namespace corvane
