#include "engine/drawing/Display.h"
#include "engine/drawing/Rasteriser.h"

namespace engine {

namespace {

class OffScreenDisplay final : public Display {
 public:
  explicit OffScreenDisplay(Vec2 size) : size_(size), rasteriser_(int(size.x), int(size.y)) {}

  Vec2 Size() const override { return size_; }
  void SetSize(Vec2 size) override {
    if (size == size_) return;
    size_ = size;
    rasteriser_ = Rasteriser(int(size.x), int(size.y));
    Resized();
  }
  void Show(const DrawList& list) override { rasteriser_.Paint(list); }
  bool PumpEvents(Input&) override { return true; }
  bool IsWatched() const override { return false; }
  Pixels Picture() const override {
    if (beforePicture) beforePicture();
    return rasteriser_.Picture();
  }

 private:
  Vec2 size_;
  Rasteriser rasteriser_;
};

}  // namespace

std::unique_ptr<Display> Display::OffScreen(Vec2 size) { return std::make_unique<OffScreenDisplay>(size); }

}  // namespace engine
