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

/// A window, or memory that can be saved as PNG. Both draw the same draw lists.
class Display {
 public:
  static std::unique_ptr<Display> OpenWindow(const std::string& title, Vec2 size);
  static std::unique_ptr<Display> OffScreen(Vec2 size);
  virtual ~Display() = default;

  virtual Vec2 Size() const = 0;  ///< in pixels
  virtual void SetSize(Vec2 size) = 0;
  /// The area without notches and rounded corners, in pixels from the lower left corner. The distances from the edges
  /// stay the same if the size changes.
  Rect SafeArea() const;
  void SetSafeArea(Rect pixels);
  /// Calls back after the size or safe area changed, and when the picture must be drawn again. Active as long as the
  /// result exists.
  [[nodiscard]] std::shared_ptr<void> OnResize(std::function<void()> callback);

  virtual void Show(const DrawList& list) = 0;
  /// Passes on the player's input since the last call. Returns false if the window was closed.
  virtual bool PumpEvents(Input& input) = 0;
  /// False if the picture is invisible, so that it is only drawn on request.
  virtual bool IsWatched() const { return true; }
  /// False if some new pictures will only appear with the next `Show`.
  virtual bool IsComplete() const { return true; }
  /// Returns the last picture.
  virtual Pixels Picture() const = 0;
  /// Returns the last picture as a texture. Faster than `Picture`, because the pixels need not be read. The texture may
  /// contain just one texel that represents them.
  virtual std::shared_ptr<const Texture> DrawablePicture() const { return std::make_shared<const Texture>(Picture()); }
  /// Called before a picture is returned.
  std::function<void()> beforePicture;
  /// Skips drawing for one step. Useful after large changes that are hidden at first.
  bool keepsPicture = false;
  void SavePicture(const std::string& pngPath) const;

 protected:
  void Resized();  ///< must be called by derived classes

 private:
  Vec2 safeLow_;   // distances of the safe area from the lower left corner
  Vec2 safeHigh_;  // and from the upper right corner
  corvane::Listeners<Display> whenResized_;
};

/// Reads PNG, JPEG and WebP. Throws FormatError for other data.
Pixels ReadImage(std::span<const std::uint8_t> bytes);
std::vector<std::uint8_t> WritePng(const Pixels& pixels);

}  // namespace engine
