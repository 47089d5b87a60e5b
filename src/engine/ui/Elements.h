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

  /// Shows the canvases on the display, if anything on them changed. Where nobody watches they only get ready.
  void Paint();

 private:
  void Show();
  Driver& driver_;
  DrawList list_;
  bool shown_ = true;
  std::vector<std::shared_ptr<void>> holds_;
};

}  // namespace engine
