#pragma once

#include <string>

#include "engine/Geometry.h"
#include "engine/scene/Component.h"

namespace engine {
class Text;
}

namespace corvane {

/// Moves a text that is too long for its frame, with a copy of it close behind. Stands on the frame, which masks it.
class TextMarqueeComponent : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnStarted() override;
  void OnLateStep() override;

  void SetText(const std::string& text);

  engine::Vec2 Velocity;  ///< in units a second; none lets the text stand, whatever its length
  std::int32_t Padding = 1;
  bool StationaryIfFullyContained = true;

 private:
  void CalculateFinalPosition();
  bool Still() const { return Velocity == engine::Vec2() || (fits_ && StationaryIfFullyContained); }

  engine::Ref<engine::Text> textLabel;
  engine::Ref<engine::Text> follower_;
  engine::Vec2 initialPosition_;
  engine::Vec2 loop_;  // the way until the follower stands where the label began
  engine::Vec2 scrolledOffset_;
  bool fits_ = false;
  // What the loop was computed for.
  std::string measuredText_;
  engine::Vec2 measuredFrame_;
};

}  // namespace corvane
