#pragma once

#include "engine/Binding.h"
#include "engine/Callbacks.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
}

namespace corvane {

class ScrollViewContentController;

/// Base of list cells. A tap on a cell selects it.
class ScrollViewContentCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Called after a tap.
  virtual void OnContentCellSelected();
  engine::Callbacks<ScrollViewContentCell&> OnCellSelected;

  /// False for cells such as headings, which ignore taps without looking disabled.
  void SetSelectable(bool selectable);
  engine::Button& Button() const;
  /// The list that contains it.
  engine::Ref<ScrollViewContentController> controller;
};

/// Base class for cells with running timers.
class IScrollViewCellTimeSensitiveContent {
 public:
  virtual ~IScrollViewCellTimeSensitiveContent() = default;
  /// Called in every step while the cell is part of a list.
  virtual void UpdateTimeSensitiveContent() = 0;
};

}  // namespace corvane
