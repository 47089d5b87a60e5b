#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/DrawList.h"
#include "engine/drawing/Texture.h"
#include "foundation/Listeners.h"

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
  /// What notches and rounded corners leave free, in pixels from the lower left corner. A change of size keeps the
  /// distances from the edges.
  Rect SafeArea() const;
  void SetSafeArea(Rect pixels);
  /// Called after the size or the safe area changed, or the system lost the picture and it must be shown anew; for as
  /// long as the result is kept.
  [[nodiscard]] std::shared_ptr<void> OnResize(std::function<void()> callback);

  virtual void Show(const DrawList& list) = 0;
  /// Hands over what the player did since the last call; false when the window was closed.
  virtual bool PumpEvents(Input& input) = 0;
  /// False when nobody sees what is shown until a picture is asked for; then only that needs painting.
  virtual bool IsWatched() const { return true; }
  /// False when pictures were new to the display and some of them will only show with the next `Show`.
  virtual bool IsComplete() const { return true; }
  /// The last picture shown.
  virtual Pixels Picture() const = 0;
  /// The same for drawing it again, which need not read its pixels. It may be a texel that stands for them.
  virtual std::shared_ptr<const Texture> DrawablePicture() const { return std::make_shared<const Texture>(Picture()); }
  /// Called first when a picture is asked for.
  std::function<void()> beforePicture;
  /// What shows stays for one more step, which has enough to do. For who changes much at once and hides it at first.
  bool keepsPicture = false;
  void SavePicture(const std::string& pngPath) const;

 protected:
  void Resized();  ///< to be called by displays

 private:
  Vec2 safeLow_;   // distances of the safe area from the lower left
  Vec2 safeHigh_;  // and the upper right corner
  corvane::Listeners<Display> whenResized_;
};

/// Reads PNG, JPEG and WebP; throws FormatError for anything else.
Pixels ReadImage(std::span<const std::uint8_t> bytes);
std::vector<std::uint8_t> WritePng(const Pixels& pixels);

}  // namespace engine
