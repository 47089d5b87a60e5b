#pragma once

#include <span>
#include <vector>

#include "engine/Geometry.h"
#include "engine/scene/Component.h"

namespace engine {
class Image;
class LayoutElement;
}  // namespace engine

namespace corvane {

/// A coloured part of a bar.
class BarSegment : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  engine::Ref<engine::LayoutElement> layoutElement;
  engine::Ref<engine::Image> fillImage;
};

/// A bar with several segments in the horizontal layout of its object.
class SegmentedBar : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  std::size_t GetNumberOfSegments() const { return bars.size(); }
  /// Sets the fractions of the segments, whose sum must be 1. Segments with 0 are hidden. Too many amounts or colours
  /// throw ArgumentError after the valid ones were set.
  void SetAmountsForSegments(std::span<const float> amounts);
  void SetColorsForSegments(std::span<const engine::Color> colors);
  void SetColorForSegment(std::size_t segmentIndex, engine::Color color);

 private:
  float Width() const;
  std::vector<engine::Ref<BarSegment>> bars;
};

}  // namespace corvane
