#pragma once

#include <memory>
#include <string>

#include "engine/drawing/DrawList.h"

namespace engine {

class Input;

/// Where the picture goes: a window, or memory that is saved as PNG. Both are fed the same draw list.
class Display {
 public:
  static std::unique_ptr<Display> OpenWindow(const std::string& title, Vec2 size);
  static std::unique_ptr<Display> OffScreen(Vec2 size);
  virtual ~Display() = default;

  virtual Vec2 Size() const = 0;  ///< in pixels
  virtual void SetSize(Vec2 size) = 0;
  Rect SafeArea() const;  ///< in pixels: what notches and rounded corners leave free
  void SetSafeArea(Rect pixels) { safeArea_ = pixels; }

  virtual void Show(const DrawList& list) = 0;
  /// Hands over what the player did since the last call; false when the window was closed.
  virtual bool PumpEvents(Input& input) = 0;
  /// The last picture shown.
  virtual Pixels Picture() const = 0;
  void SavePicture(const std::string& pngPath) const;

 private:
  Rect safeArea_;
};

/// Reads PNG, JPEG, WebP; throws FormatError for anything else.
Pixels ReadImage(std::span<const std::uint8_t> bytes);
std::vector<std::uint8_t> WritePng(const Pixels& pixels);

}  // namespace engine
