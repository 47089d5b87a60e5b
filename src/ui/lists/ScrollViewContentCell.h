#pragma once

#include "engine/Binding.h"
#include "engine/Callbacks.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
}

namespace corvane {

class ScrollViewContentController;

/// Base of the cells of a list. A tap anywhere on one selects it.
class ScrollViewContentCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// What a tap does.
  virtual void OnContentCellSelected();
  engine::Callbacks<ScrollViewContentCell&> OnCellSelected;

  /// False for headings and their like among the cells: a tap does nothing, and they look as always.
  void SetSelectable(bool selectable);
  engine::Button& Button() const;
  /// The list that shows it.
  engine::Ref<ScrollViewContentController> controller;
};

/// Added to the bases of cells that show running timers.
class IScrollViewCellTimeSensitiveContent {
 public:
  virtual ~IScrollViewCellTimeSensitiveContent() = default;
  /// Every step, while the cell is in a list.
  virtual void UpdateTimeSensitiveContent() = 0;
};

}  // namespace corvane
