#pragma once

#include <string>

#include "engine/Geometry.h"
#include "engine/scene/Component.h"

namespace engine {
class Text;
}

namespace corvane {

/// Scrolls a text that is too long for its frame, followed by a copy. Add it to the frame, which needs a mask.
class TextMarqueeComponent : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStarted() override;
  void OnLateStep() override;

  void SetText(const std::string& text);

  engine::Vec2 Velocity;  ///< units per second; 0 disables scrolling
  std::int32_t Padding = 1;
  bool StationaryIfFullyContained = true;

 private:
  void CalculateFinalPosition();
  bool Still() const { return Velocity == engine::Vec2() || (fits_ && StationaryIfFullyContained); }

  engine::Ref<engine::Text> textLabel;
  engine::Ref<engine::Text> follower_;
  engine::Vec2 initialPosition_;
  engine::Vec2 loop_;  // distance until the copy reaches the start position
  engine::Vec2 scrolledOffset_;
  bool fits_ = false;
  // The text for which `loop_` was calculated.
  std::string measuredText_;
  engine::Vec2 measuredFrame_;
};

}  // namespace corvane
