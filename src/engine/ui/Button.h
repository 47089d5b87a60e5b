#pragma once

#include "engine/ui/Control.h"

namespace engine {

class Text;

/// A button that calls its listeners and the action named in its template.
class Button : public Control, public ClickListener {
 public:
  void Bind(Binding& bind) override;

  Callbacks<> onClick;

  /// Acts like a tap, if the button is usable.
  void Click();
  /// Returns the first text on the object or below it, or null.
  Text* Caption() const;

  void OnPointerClick(const PointerEvent& event) override;
};

}  // namespace engine
