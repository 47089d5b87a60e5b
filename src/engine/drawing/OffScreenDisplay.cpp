/*
 * Stands in for a window by painting into memory. Show and Picture share one Rasteriser, which
 * Painter creates at the current size.
 */
#include <optional>

#include "engine/drawing/Display.h"
#include "engine/drawing/Rasteriser.h"

namespace engine {

namespace {

class OffScreenDisplay final : public Display {
 public:
  explicit OffScreenDisplay(Vec2 size) : size_(size) {}

  Vec2 Size() const override { return size_; }
  void SetSize(Vec2 size) override {
    if (size == size_) return;
    size_ = size;
    // A Rasteriser cannot change its size. It goes before Resized(), so that anything shown from
    // there is already painted at the new size.
    rasteriser_.reset();
    Resized();
  }
  void Show(const DrawList& list) override { Painter().Paint(list); }
  bool PumpEvents(Input&) override { return true; }
  bool IsWatched() const override { return false; }
  Pixels Picture() const override {
    // The callback runs first, so that what it shows is part of the picture.
    if (beforePicture) beforePicture();
    return Painter().Picture();
  }

 private:
  /// Created on first use, because most programs without a window never need a picture.
  Rasteriser& Painter() const {
    if (!rasteriser_) rasteriser_.emplace(int(size_.x), int(size_.y));
    return *rasteriser_;
  }

  Vec2 size_;
  mutable std::optional<Rasteriser> rasteriser_;
};

}  // namespace

std::unique_ptr<Display> Display::OffScreen(Vec2 size) { return std::make_unique<OffScreenDisplay>(size); }

}  // namespace engine
