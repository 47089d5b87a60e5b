#pragma once

#include "engine/ui/Control.h"

namespace engine {

class Text;

/// Calls its listeners, and the action that its template names, when it is tapped.
class Button : public Control, public ClickListener {
 public:
  void Bind(Binding& bind) override;

  Callbacks<> onClick;

  /// As a tap does, if it can be used.
  void Click();
  /// The text on it, itself or beneath; null when there is none.
  Text* Caption() const;

  void OnPointerClick(const PointerEvent& event) override;
};

}  // namespace engine
