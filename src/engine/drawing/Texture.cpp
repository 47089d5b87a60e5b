#include "engine/drawing/Texture.h"

#include <atomic>

#include "engine/Background.h"
#include "engine/drawing/Bitmap.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"

namespace engine {

namespace {

std::uint64_t NextId() {
  static std::atomic<std::uint64_t> last{0};
  return ++last;
}

void Prepare(Pixels& pixels) {
  if (pixels.width <= 0 || pixels.height <= 0 ||
      pixels.data.size() != std::size_t(pixels.width) * std::size_t(pixels.height) * 4)
    throw corvane::ArgumentError("A texture of " + std::to_string(pixels.width) + " x " +
                                 std::to_string(pixels.height) + " cannot have " + std::to_string(pixels.data.size()) +
                                 " bytes");
  PremultiplyRow(pixels.data.data(), pixels.data.size() / 4);
}

/// If the pixels cannot be restored, returns transparent ones.
Pixels MakeAgain(const std::function<Pixels()>& again, int width, int height) {
  Pixels pixels;
  corvane::Logger::Guard([&] {
    pixels = again();
    Prepare(pixels);
  });
  if (pixels.width != width || pixels.height != height)
    pixels = {width, height, std::vector<std::uint8_t>(std::size_t(width) * std::size_t(height) * 4)};
  return pixels;
}

}  // namespace

Texture::Texture(Pixels pixels, std::function<Pixels()> again)
    : pixels_(std::move(pixels)), again_(std::move(again)), id_(NextId()) {
  if (!again_ || !pixels_.data.empty()) Prepare(pixels_);  // otherwise they are created when needed
}

const Texture& Beneath() {
  static const Texture texture(Pixels{1, 1, {0, 0, 0, 255}});
  return texture;
}

const Pixels& Texture::GetPixels() const {
  if (pixels_.data.empty()) pixels_ = MakeAgain(again_, pixels_.width, pixels_.height);
  return pixels_;
}

bool Texture::HasPixels() const {
  if (!pixels_.data.empty()) return true;
  const auto fetch = [](std::weak_ptr<const Texture> texture, std::function<Pixels()> make) -> Routine {
    Pixels pixels = co_await InBackground(make);
    const auto wanted = texture.lock();
    if (!wanted) co_return;
    wanted->pixels_ = std::move(pixels);
    wanted->isComing_ = false;
  };
  if (!std::exchange(isComing_, true))
    Run(fetch(weak_from_this(), [again = again_, width = pixels_.width, height = pixels_.height] {
      return MakeAgain(again, width, height);
    }));
  return false;
}

void Texture::LetPixelsGo() const {
  if (again_ && !pixels_.data.empty()) FreeInBackground(std::exchange(pixels_.data, {}));
}

Pixels& Texture::Change(int firstRow, int rowCount) {
  changes_.push_back({firstRow, firstRow + rowCount});
  return pixels_;
}

Texture::Rows Texture::ChangedSince(std::uint32_t version) const {
  Rows rows{pixels_.height, 0};
  for (std::size_t i = version; i < changes_.size(); ++i)
    rows = {std::min(rows.first, changes_[i].first), std::max(rows.end, changes_[i].end)};
  return rows;
}

}  // namespace engine
