#pragma once

#include <vector>

#include "engine/ui/Align.h"
#include "engine/ui/Element.h"
#include "engine/ui/Padding.h"

namespace engine {

/// Base of what places the children of its object, in their order. A child that asks for nothing keeps the size of its
/// own Place. While the group is disabled its children stay where they are.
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
  /// Where a part of that length begins within the room, by the group's alignment.
  float Aligned(Axis axis, float room, float length) const;

  Padding padding_;
  Vec2 spacing_;
  HorizontalAlign align_ = HorizontalAlign::Left;
  VerticalAlign verticalAlign_ = VerticalAlign::Top;
};

/// Children in one row or one column. Room that is left over goes to those that are flexible.
class LineLayout : public LayoutGroup {
 public:
  void Bind(Binding& bind) override;
  bool GetWish(Axis axis, float width, Wish& wish) const override;

  /// Every child takes its share of what is left over along the line, or the whole room across it.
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

/// Children of one size in rows, as many in each as fit or as set.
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
