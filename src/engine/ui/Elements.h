#pragma once

#include <memory>
#include <vector>

#include "engine/drawing/DrawList.h"

namespace engine {

class Driver;

/// Runs everything that screen elements need: input, tweens and drawing. Owned by the driver.
class Elements {
 public:
  explicit Elements(Driver& driver);
  ~Elements();

  /// Registers the elements for templates.
  static void Register();

  /// Draws the canvases if something changed. If nobody watches the display, only prepares them.
  void Paint();

 private:
  void Show();
  Driver& driver_;
  DrawList list_;
  bool shown_ = true;
  std::vector<std::shared_ptr<void>> holds_;
};

}  // namespace engine
