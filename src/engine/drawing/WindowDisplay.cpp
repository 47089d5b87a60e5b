#include <SDL.h>

#include <bit>

#include "engine/Driver.h"
#include "engine/device/Device.h"
#include "engine/drawing/Beneath.h"
#include "engine/drawing/Display.h"
#include "engine/drawing/Rasteriser.h"
#include "engine/input/EventReader.h"
#include "engine/input/Input.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"

namespace engine {

namespace {

template <class T, void (*free)(T*)>
struct Freed {
  void operator()(T* object) const { free(object); }
};
template <class T, void (*free)(T*)>
using Owned = std::unique_ptr<T, Freed<T, free>>;
using SdlTexture = Owned<SDL_Texture, SDL_DestroyTexture>;

/// Draws with the graphics card.
class CardPainter {
 public:
  explicit CardPainter(SDL_Renderer* renderer) : renderer_(renderer) {}

  /// Colours are multiplied by alpha, like the rasteriser's. Returns false if the renderer cannot blend them.
  bool Usable() const {
    return renderer_ && SDL_SetRenderDrawBlendMode(renderer_, normal_) == 0 &&
           SDL_SetRenderDrawBlendMode(renderer_, add_) == 0;
  }

  void Paint(const DrawList& list) {
    vertices_.assign(list.Vertices().begin(), list.Vertices().end());
    for (Vertex& vertex : vertices_) vertex.color = std::bit_cast<Color>(Premultiply(vertex.color));
    indices_.assign(list.Indices().begin(), list.Indices().end());
    runs_.assign(list.Runs().begin(), list.Runs().end());
    // SDL checks all vertices it receives, so pass only those of the run.
    for (const DrawList::Run& run : runs_)
      for (std::uint32_t& index : std::span(indices_).subspan(run.firstIndex, run.indexCount)) index -= run.firstVertex;
    textures_.clear();
    tookLarge_ = false;
    isComplete_ = true;
    lastPicture_ = nullptr;
    for (const DrawList::Run& run : runs_) textures_.push_back(run.texture ? Find(*run.texture, run.level) : nullptr);
    copies_.EndFrame(isComplete_);
    Repaint();
  }

  /// Draws into `target`, or into the window if it is null. Everything beneath water is drawn into a texture first, so
  /// that the water can show it.
  void Repaint(SDL_Texture* target = nullptr) {
    const auto isBeneath = [](const DrawList::Run& run) { return run.texture == &Beneath(); };
    const auto water = static_cast<std::size_t>(std::ranges::find_if(runs_, isBeneath) - runs_.begin());
    const bool hasWater = water < runs_.size() && textures_[water];
    if (hasWater) SDL_SetRenderTarget(renderer_, beneath_.get());
    SDL_RenderSetClipRect(renderer_, nullptr);
    SDL_SetRenderDrawColor(renderer_, 0, 0, 0, 255);
    SDL_RenderClear(renderer_);
    PaintRuns(0, water);
    if (hasWater) {
      SDL_SetRenderTarget(renderer_, target);
      SDL_RenderSetClipRect(renderer_, nullptr);
      SDL_SetTextureBlendMode(beneath_.get(), SDL_BLENDMODE_NONE);
      SDL_RenderCopy(renderer_, beneath_.get(), nullptr, nullptr);
    }
    PaintRuns(water, runs_.size());
  }

  void PaintRuns(std::size_t first, std::size_t end) {
    for (std::size_t i = first; i < end; ++i) {
      const DrawList::Run& run = runs_[i];
      if (run.texture && !textures_[i]) continue;
      const SDL_Rect clip{int(run.clip.x), int(run.clip.y), int(run.clip.width), int(run.clip.height)};
      SDL_RenderSetClipRect(renderer_, run.clip.IsEmpty() ? nullptr : &clip);
      const SDL_BlendMode mode = run.blend == Blend::Add ? add_ : normal_;
      if (textures_[i]) SDL_SetTextureBlendMode(textures_[i], mode);
      SDL_SetRenderDrawBlendMode(renderer_, mode);
      const Vertex* const first = vertices_.data() + run.firstVertex;
      SDL_RenderGeometryRaw(renderer_, textures_[i], &first->position.x, sizeof(Vertex),
                            reinterpret_cast<const SDL_Color*>(&first->color), sizeof(Vertex), &first->uv.x,
                            sizeof(Vertex), int(run.vertexCount), indices_.data() + run.firstIndex, int(run.indexCount),
                            sizeof(std::uint32_t));
    }
  }

  /// True if all textures of the last list were available.
  bool IsComplete() const { return isComplete_; }

  /// Draws the last picture again into a texture of the graphics card. The returned texel represents it. Reading the
  /// pixels and passing them back would take ten times as long.
  std::shared_ptr<const Texture> DrawablePicture(int width, int height) {
    if (lastPicture_) return lastPicture_;
    std::swap(kept_[0], kept_[1]);  // the last picture may contain the previous one
    SdlTexture& copy = copies_.Get(*kept_[0], 0, [](const Pixels&, Texture::Rows, SdlTexture&) {});
    MakeTarget(copy, width, height);
    if (!copy || SDL_SetRenderTarget(renderer_, copy.get()) != 0) return nullptr;
    Repaint(copy.get());
    SDL_SetRenderTarget(renderer_, nullptr);
    return lastPicture_ = kept_[0];
  }

  void ForgetTextures() {
    copies_.Clear();
    beneath_.reset();
    runs_.clear();  // releases textures used by the runs
    lastPicture_ = nullptr;
  }

 private:
  /// Copies at most one large texture per frame, because several would delay the game, and none whose pixels must be
  /// restored first. Others appear in the next frames. Until then another size is used if available.
  SDL_Texture* Find(const Texture& texture, int level) {
    constexpr float large = 1 << 20;  // in pixels
    if (&texture == &Beneath()) return PictureBeneath();
    if (copies_.Find(texture, level)) return Copy(texture, level);
    const bool isLarge = texture.Size().x * texture.Size().y > large;
    if (texture.HasPixels() && !(isLarge && std::exchange(tookLarge_, true))) return Copy(texture, level);
    isComplete_ = false;
    for (int other = 0; other <= Bitmap::highestLevel; ++other)
      if (const SdlTexture* copy = copies_.Find(texture, other)) return copy->get();
    return nullptr;
  }

  SDL_Texture* PictureBeneath() {
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(renderer_, &width, &height);
    MakeTarget(beneath_, width, height);
    return beneath_.get();
  }

  void MakeTarget(SdlTexture& texture, int width, int height) {
    int oldWidth = 0, oldHeight = 0;
    if (texture) SDL_QueryTexture(texture.get(), nullptr, nullptr, &oldWidth, &oldHeight);
    if (oldWidth == width && oldHeight == height) return;
    texture.reset(SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, width, height));
    if (texture) SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
  }

  SDL_Texture* Copy(const Texture& texture, int level) {
    return copies_
        .Get(texture, level,
             [this, level](const Pixels& pixels, Texture::Rows rows, SdlTexture& copy) {
               const Bitmap half = level > 0 ? Bitmap::Halved(pixels, rows, level) : Bitmap();
               const int width = std::max(1, pixels.width >> level);
               if (!copy) {
                 copy.reset(SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width,
                                              std::max(1, pixels.height >> level)));
                 if (!copy) return corvane::Logger::Error(std::string("Cannot draw a texture: ") + SDL_GetError());
                 SDL_SetTextureScaleMode(copy.get(), SDL_ScaleModeLinear);
               }
               const SDL_Rect changed{0, rows.first, width, rows.end - rows.first};
               if (level > 0)
                 SDL_UpdateTexture(copy.get(), &changed, half.Row(0), half.Stride() * 4);
               else
                 SDL_UpdateTexture(copy.get(), &changed,
                                   pixels.data.data() + std::size_t(rows.first) * std::size_t(width) * 4, width * 4);
             })
        .get();
  }

  static std::shared_ptr<const Texture> Texel() { return std::make_shared<const Texture>(Pixels{1, 1, {0, 0, 0, 0}}); }
  static SDL_BlendMode Mode(SDL_BlendFactor under, SDL_BlendFactor alphaUnder) {
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, under, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                      alphaUnder, SDL_BLENDOPERATION_ADD);
  }
  const SDL_BlendMode normal_ = Mode(SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
  const SDL_BlendMode add_ = Mode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE);

  SDL_Renderer* renderer_;
  TextureCopies<SdlTexture> copies_{128 << 20};
  SdlTexture beneath_;
  bool tookLarge_ = false;
  bool isComplete_ = true;
  std::shared_ptr<const Texture> kept_[2] = {Texel(), Texel()};
  std::shared_ptr<const Texture> lastPicture_;  // the texture that represents it, if requested
  // The last picture, to draw it again when its pixels are requested.
  std::vector<Vertex> vertices_;
  std::vector<std::uint32_t> indices_;
  std::vector<DrawList::Run> runs_;
  std::vector<SDL_Texture*> textures_;
};

class WindowDisplay final : public Display {
 public:
  WindowDisplay(const std::string& title, Vec2 size) {
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
      throw corvane::Error(std::string("Cannot start video: ") + SDL_GetError());
    window_.reset(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x),
                                   int(size.y), SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
    if (!window_) throw corvane::Error(std::string("Cannot open a window: ") + SDL_GetError());
    SDL_StopTextInput();  // SDL enables text input at the start
    if (float dots = 0; SDL_GetDisplayDPI(0, &dots, nullptr, nullptr) == 0 && dots > 0)
      Device::Current().dotsPerInch = dots;

    renderer_.reset(SDL_CreateRenderer(window_.get(), -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC));
    card_.emplace(renderer_.get());
    if (!card_->Usable()) {  // use the software renderer instead
      card_.reset();
      renderer_.reset();
    }
    MeasureWindow();
  }
  ~WindowDisplay() override {
    card_.reset();
    renderer_.reset();
    window_.reset();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }

  Vec2 Size() const override { return pixels_; }
  void SetSize(Vec2 size) override {
    const Vec2 units = size * Vec2{inWindowUnits_.x / pixels_.x, inWindowUnits_.y / pixels_.y};
    SDL_SetWindowSize(window_.get(), int(std::lround(units.x)), int(std::lround(units.y)));
    MeasureWindow();
  }

  void Show(const DrawList& list) override {
    if (card_) {
      card_->Paint(list);
      SDL_RenderPresent(renderer_.get());
      return;
    }
    if (!rasteriser_) rasteriser_.emplace(int(pixels_.x), int(pixels_.y));
    rasteriser_->Paint(list);
    const Pixels picture = rasteriser_->Picture();
    const Owned<SDL_Surface, SDL_FreeSurface> source(
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(picture.data.data()), picture.width,
                                           picture.height, 32, picture.width * 4, SDL_PIXELFORMAT_RGBA32));
    SDL_BlitSurface(source.get(), nullptr, SDL_GetWindowSurface(window_.get()), nullptr);
    SDL_UpdateWindowSurface(window_.get());
  }

  /// Hidden windows are not drawn, because nothing limits the frame rate there.
  bool IsWatched() const override {
    return (SDL_GetWindowFlags(window_.get()) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)) == 0;
  }

  bool IsComplete() const override { return !card_ || card_->IsComplete() || !IsWatched(); }

  std::shared_ptr<const Texture> DrawablePicture() const override {
    const auto drawable = card_ ? card_->DrawablePicture(int(pixels_.x), int(pixels_.y)) : nullptr;
    return drawable ? drawable : Display::DrawablePicture();
  }

  Pixels Picture() const override {
    if (beforePicture) beforePicture();
    if (!card_) return rasteriser_ ? rasteriser_->Picture() : Rasteriser(int(pixels_.x), int(pixels_.y)).Picture();
    card_->Repaint();
    Pixels picture{int(pixels_.x), int(pixels_.y), {}};
    picture.data.resize(std::size_t(picture.width) * std::size_t(picture.height) * 4);
    if (SDL_RenderReadPixels(renderer_.get(), nullptr, SDL_PIXELFORMAT_RGBA32, picture.data.data(),
                             picture.width * 4) != 0)
      throw corvane::Error(std::string("Cannot read the picture: ") + SDL_GetError());
    return picture;
  }

  bool PumpEvents(Input& input) override {
    FollowKeyboard(input);
    bool open = true;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
      if (reader_.Read(event, inWindowUnits_, pixels_, input)) continue;
      switch (event.type) {
        case SDL_QUIT:
          open = false;
          break;
        case SDL_WINDOWEVENT:
          if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) MeasureWindow();
          if (event.window.event == SDL_WINDOWEVENT_EXPOSED || event.window.event == SDL_WINDOWEVENT_SHOWN ||
              event.window.event == SDL_WINDOWEVENT_RESTORED)
            Resized();
          if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) Driver::Current().SetFocused(true);
          if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Driver::Current().SetFocused(false);
          break;
        case SDL_APP_LOWMEMORY:
          Driver::Current().ReportLowMemory();
          break;
        case SDL_RENDER_DEVICE_RESET:
          if (card_) card_->ForgetTextures();
          Resized();
          break;
      }
    }
    return open;
  }

 private:
  void MeasureWindow() {
    int width = 0, height = 0;
    const auto size = [&] { return Vec2{float(std::max(width, 1)), float(std::max(height, 1))}; };  // it can be 0
    SDL_GetWindowSize(window_.get(), &width, &height);
    inWindowUnits_ = size();
    if (renderer_) SDL_GetRendererOutputSize(renderer_.get(), &width, &height);
    const Vec2 before = std::exchange(pixels_, size());
    if (pixels_ == before) return;
    rasteriser_.reset();
    Resized();
  }

  /// Shows or hides the phone's keyboard. The phone's back key closes it without an event, and must end the editing.
  void FollowKeyboard(Input& input) {
    const std::optional<Rect>& field = input.TextField();
    if (field == textField_) {
      if (!field || SDL_IsTextInputActive()) return;
      textField_.reset();
      for (const auto kind : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp})
        input.Add({.kind = kind, .key = Key::Back});
      return;
    }
    textField_ = field;
    if (!field) return SDL_StopTextInput();
    const Vec2 unit{inWindowUnits_.x / pixels_.x, inWindowUnits_.y / pixels_.y};
    const SDL_Rect place{int(field->x * unit.x), int((pixels_.y - field->Top()) * unit.y), int(field->width * unit.x),
                         int(field->height * unit.y)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
  }

  Owned<SDL_Window, SDL_DestroyWindow> window_;
  Owned<SDL_Renderer, SDL_DestroyRenderer> renderer_;
  mutable std::optional<CardPainter> card_;  // draws if it works
  std::optional<Rasteriser> rasteriser_;     // draws otherwise
  Vec2 inWindowUnits_;
  Vec2 pixels_;
  EventReader reader_;
  std::optional<Rect> textField_;
};

}  // namespace

std::unique_ptr<Display> Display::OpenWindow(const std::string& title, Vec2 size) {
  return std::make_unique<WindowDisplay>(title, size);
}

}  // namespace engine
