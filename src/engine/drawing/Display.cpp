/*
 * Keeps the safe area as distances from the display's edges, reports changes to listeners and
 * saves the last picture as PNG. SetSafeArea stores the distances, and SafeArea subtracts them
 * from the current size.
 */
#include "engine/drawing/Display.h"

#include <fstream>

#include "foundation/Errors.h"

namespace engine {

Rect Display::SafeArea() const {
  const Vec2 size = Size() - safeLow_ - safeHigh_;
  return {safeLow_.x, safeLow_.y, std::max(0.0f, size.x), std::max(0.0f, size.y)};
}

void Display::SetSafeArea(Rect pixels) {
  const Rect all{0, 0, Size().x, Size().y};
  const Rect area = pixels.Intersected(all);
  safeLow_ = {area.x, area.y};
  // On a display 1000 pixels wide, an area from 50 to 950 keeps 50 on both sides.
  safeHigh_ = all.Size() - Vec2{area.Right(), area.Top()};
  Resized();
}

std::shared_ptr<void> Display::OnResize(std::function<void()> callback) {
  return std::make_shared<corvane::Subscription>(
      whenResized_.Add([call = std::move(callback)](const Display&) { call(); }));
}

void Display::Resized() { whenResized_.Call(*this); }

void Display::SavePicture(const std::string& pngPath) const {
  const std::vector<std::uint8_t> png = WritePng(Picture());
  std::ofstream file(pngPath, std::ios::binary);
  file.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
  // Closing flushes the buffer, so that the check also sees errors of the last write.
  file.close();
  if (!file) throw corvane::Error("Cannot write the picture " + pngPath);
}

}  // namespace engine
