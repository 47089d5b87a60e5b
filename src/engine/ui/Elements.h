#pragma once

#include <memory>
#include <vector>

#include "engine/drawing/DrawList.h"

namespace engine {

class Driver;

/// Lets the elements live with the driver, which owns this: taps, tweens, and the picture of all canvases.
class Elements {
 public:
  explicit Elements(Driver& driver);
  ~Elements();

  /// Names the elements for templates, each with its plain look.
  static void Register();

  /// Shows the canvases on the display, if anything on them changed.
  void Paint();

 private:
  Driver& driver_;
  DrawList list_;
  std::vector<std::shared_ptr<void>> holds_;
};

}  // namespace engine
