#pragma once

#include <vector>

#include "engine/ui/Align.h"
#include "engine/ui/Element.h"
#include "engine/ui/Padding.h"

namespace engine {

/// Base of components that place the children of their object in order. Children without a wish keep the size of their
/// own Place. A disabled group does not move its children.
class LayoutGroup : public Element {
 public:
  void Bind(Binding& bind) override;

  const Padding& GetPadding() const { return padding_; }
  void SetPadding(Padding padding);
  Vec2 Spacing() const { return spacing_; }
  void SetSpacing(Vec2 spacing);
  void SetAlign(HorizontalAlign horizontal, VerticalAlign vertical);

  void ArrangeChildren(Vec2 size) final;

 protected:
  virtual void PlaceAll(const std::vector<const SceneObject*>& children, Vec2 size) const = 0;
  std::vector<const SceneObject*> OwnChildren() const;
  /// Returns the start of a part with this length, according to the alignment.
  float Aligned(Axis axis, float room, float length) const;

  Padding padding_;
  Vec2 spacing_;
  HorizontalAlign align_ = HorizontalAlign::Left;
  VerticalAlign verticalAlign_ = VerticalAlign::Top;
};

/// Places children in one row or column. Flexible children share the remaining room.
class LineLayout : public LayoutGroup {
 public:
  void Bind(Binding& bind) override;
  bool GetWish(Axis axis, float width, Wish& wish) const override;

  /// Makes all children share the remaining room along the line, or fill the room across it.
  void SetExpand(bool along, bool across);

 protected:
  explicit LineLayout(Axis line) : line_(line) {}

 protected:
  void PlaceAll(const std::vector<const SceneObject*>& children, Vec2 size) const override;

 private:
  std::vector<float> Lengths(const std::vector<const SceneObject*>& children, Vec2 inner) const;
  float Across(const SceneObject& child, float room, float width) const;
  Axis line_;
  bool expandAlong_ = false;
  bool expandAcross_ = false;
};

class HorizontalLayout : public LineLayout {
 public:
  HorizontalLayout() : LineLayout(Axis::Horizontal) {}
};

class VerticalLayout : public LineLayout {
 public:
  VerticalLayout() : LineLayout(Axis::Vertical) {}
};

/// Places children of equal size in rows, with a fixed number or as many as fit.
class GridLayout : public LayoutGroup {
 public:
  void Bind(Binding& bind) override;
  bool GetWish(Axis axis, float width, Wish& wish) const override;

  void SetCellSize(Vec2 size);
  void SetColumns(std::int32_t columns);  ///< 0 for as many as fit
  std::size_t ColumnsIn(float width) const;

 protected:
  void PlaceAll(const std::vector<const SceneObject*>& children, Vec2 size) const override;

 private:
  Vec2 cellSize_{100, 100};
  std::int32_t columns_ = 0;
};

}  // namespace engine
