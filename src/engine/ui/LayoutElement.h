#pragma once

#include "engine/ui/Element.h"

namespace engine {

/// Sets the sizes of its object for groups and fitters. Negative values are ignored.
/// On tablets, a list with a fixed height asks for more until everything in it is visible.
class LayoutElement : public Element {
 public:
  void Bind(Binding& bind) override;

  Vec2 Minimum() const { return minimum_; }
  Vec2 Preferred() const { return preferred_; }
  void SetMinimum(Vec2 size);
  void SetPreferred(Vec2 size);
  void SetFlexible(Vec2 shares);
  /// If true, layout groups ignore the object and its own Place is used.
  bool Ignored() const { return ignored_; }
  void SetIgnored(bool ignored);

  bool GetWish(Axis axis, float width, Wish& wish) const override;
  bool CorrectWish(Axis axis, Wish& wish) const override;
  bool IgnoresGroups() const override { return ignored_; }

 private:
  Vec2 minimum_{-1, -1};
  Vec2 preferred_{-1, -1};
  Vec2 flexible_{-1, -1};
  bool ignored_ = false;
  // Height of complete lists. GetWish, which knows the width, calculates it for CorrectWish.
  mutable float wholeLists_ = 0;
};

/// Sets its object to the preferred size.
class SizeFitter : public Element {
 public:
  enum class Fit : std::uint8_t { None, Minimum, Preferred };
  void Bind(Binding& bind) override;

  Fit Horizontal() const { return horizontal_; }
  Fit Vertical() const { return vertical_; }

  void FitSize(Vec2& size) const override;

 private:
  Fit horizontal_ = Fit::None;
  Fit vertical_ = Fit::Preferred;
};

}  // namespace engine
