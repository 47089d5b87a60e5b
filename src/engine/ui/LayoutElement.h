#pragma once

#include "engine/ui/Element.h"

namespace engine {

/// Says for its object what groups and fitters would otherwise take from the other components. Below 0 says nothing.
/// On tablets a list whose height is set asks for more, until it hides nothing.
class LayoutElement : public Element {
 public:
  void Bind(Binding& bind) override;

  Vec2 Minimum() const { return minimum_; }
  Vec2 Preferred() const { return preferred_; }
  void SetMinimum(Vec2 size);
  void SetPreferred(Vec2 size);
  void SetFlexible(Vec2 shares);
  /// Groups leave the object where its own Place puts it.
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
  mutable float wholeLists_ = 0;  // see HeightOfWholeLists; GetWish, which knows the width, keeps it for CorrectWish
};

/// Gives its object the size that it would like to have.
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
