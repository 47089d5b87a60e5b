#include "ui/screens/ScreenFade.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/drawing/Display.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Tween.h"

namespace corvane {
namespace {

constexpr float fadeTime = 0.15f;
constexpr double longestWait = 0.3;

engine::Ref<ScreenFade> current;

}  // namespace

void ScreenFade::OnCreated() {
  current = this;
  Object().GetOrAdd<engine::CanvasGroup>().SetOpacity(0);
}

void ScreenFade::Begin(Until until) {
  if (current && engine::Driver::Current().GetDisplay().IsWatched()) current->Cover(until);
}

void ScreenFade::Cover(Until until) {
  engine::Driver& driver = engine::Driver::Current();
  // Often one screen closes and another opens in the same frame. Keep the picture that the player saw last.
  if (std::exchange(coveredIn_, driver.Frame()) == driver.Frame()) return;
  const auto picture = driver.GetDisplay().DrawablePicture();
  const engine::Vec2 size = picture->Size();
  Object().GetOrAdd<engine::Image>().SetSprite(
      std::make_shared<const engine::Sprite>(picture, engine::Rect{0, 0, size.x, size.y}));
  driver.GetDisplay().keepsPicture = true;
  passing_.Stop();
  passing_ = Run(Pass(until));
}

engine::Routine ScreenFade::Pass(Until until) {
  engine::Driver& driver = engine::Driver::Current();
  Object().Get<engine::CanvasGroup>()->SetOpacity(1);
  const double latest = driver.UnscaledTime() + longestWait;
  co_await engine::NextFrame();  // drawing requests the pictures
  co_await engine::NextFrame();
  const auto* sprites = until == Until::PicturesAreThere ? Services::Find<SpriteLoaderManager>() : nullptr;
  const auto isReady = [&] {
    return driver.GetDisplay().IsComplete() && !(sprites && sprites->isCurrentlyLoadingSprites());
  };
  while (!isReady() && driver.UnscaledTime() < latest) co_await engine::NextFrame();
  const engine::Tween fade = engine::Tween::Opacity(Object(), 0, fadeTime).Ease("Linear").RealTime();
  co_await fade.Finished();
  Object().Get<engine::Image>()->SetSprite(engine::SpritePtr());
}

}  // namespace corvane
