#include "features/worldmap/board/WorldPlane.h"

#include <cmath>
#include <numbers>

#include "engine/Driver.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "foundation/Services.h"
#include "ui/CameraService.h"

namespace corvane {

using engine::Vec2;

void WorldPlane::Bind(engine::Binding& bind) { bind("content", content); }

void WorldPlane::OnCreated() {
  Object().ForEachInChildren<ParallaxLayer>([this](ParallaxLayer& layer) { layers_.emplace_back(&layer); });
}

void WorldPlane::Follow() {
  const auto* camera = Services::Find<CameraService>();
  const engine::Canvas* canvas = engine::Canvas::Of(Object());
  if (!camera || !canvas || !content) return;
  const engine::Vec3 at = camera->GetPosition();
  const View view{{at.x, at.y}, canvas->Size(), camera->GetOrthographicSize()};
  if (view == shown_ || view.size <= 0) return;
  shown_ = view;
  ++moves_;

  const auto move = [&](engine::SceneObject& object, float nearness) {
    constexpr float farSize = 300;  // objects at the distance of the sky do not grow when the camera approaches
    const float scale = view.canvas.y / (2 * std::lerp(farSize, view.size, nearness));
    engine::Place place = object.GetPlace();
    place.scale = {scale, scale};
    place.position = view.camera * (-scale * nearness);
    object.SetPlace(place);
  };
  move(*content, 1);
  for (const auto& layer : layers_)
    if (layer) move(layer->Object(), layer->nearness);
}

Vec2 WorldPlane::PositionOf(const engine::SceneObject& object) {
  const auto* plane = object.GetInParents<WorldPlane>();
  const engine::Canvas* canvas = engine::Canvas::Of(object);
  if (!plane || !plane->content || !canvas) return {};
  const engine::Place& place = plane->content->GetPlace();
  const Vec2 fromMiddle = object.CanvasRect().Center() - canvas->Size() * 0.5f - place.position;
  return {fromMiddle.x / place.scale.x, fromMiddle.y / place.scale.y};
}

// --- fading at the edges ---

float ButtonAreas::Reached(const engine::SceneObject& object) const {
  const engine::Rect box = object.CanvasRect(), free = engine::Canvas::Of(object)->SafeArea();
  return std::max({free.x + left - box.x, box.Right() - free.Right() + right, box.Top() - free.Top() + top,
                   free.y + bottom - box.y});
}

void FadesAtEdges::Bind(engine::Binding& bind) {
  bind.Value("left", buttons_.left, buttons_.left);
  bind.Value("right", buttons_.right, buttons_.right);
  bind.Value("top", buttons_.top, buttons_.top);
  bind.Value("bottom", buttons_.bottom, buttons_.bottom);
}

void FadesAtEdges::OnLateStep() {
  if (!plane_) plane_ = Object().GetInParents<WorldPlane>();
  if (!plane_ || !engine::Canvas::Of(Object()) || std::exchange(seen_, plane_->Moves()) == plane_->Moves()) return;
  constexpr float way = 40;  // distance over which it fades
  Object().GetOrAdd<engine::CanvasGroup>().SetOpacity(std::clamp(1 - buttons_.Reached(Object()) / way, 0.0f, 1.0f));
}

// --- movement ---

void Floating::Bind(engine::Binding& bind) {
  bind.Value("reach", reach_);
  bind.Value("period", period_, period_);
  bind.Value("drift", drift_);
  bind.Value("within", within_);
  bind.Value("phase", phase_);
}

void Floating::OnCreated() {
  place_ = Object().GetPlace().position;
  // Neighbours move differently.
  const Vec2 around = Object().Parent() ? Object().Parent()->GetPlace().position : Vec2();
  if (phase_ == 0) phase_ = std::fmod(std::abs(around.x * 0.37f + around.y * 0.61f), 100.0f) / 100;
}

void Floating::OnStep() {
  const engine::Driver& driver = engine::Driver::Current();
  if (driver.Frame() % 2 > 0) return;
  const float time = static_cast<float>(std::fmod(driver.UnscaledTime(), 36000));
  Vec2 at = place_;
  if (within_ > 0) at.x = std::fmod(at.x + within_ + drift_ * time, 2 * within_) - within_;
  if (period_ > 0) {
    const float turn = 2 * std::numbers::pi_v<float> * (time / period_ + phase_);
    at += Vec2{std::cos(turn), std::sin(turn)} * reach_;
  }
  Object().SetPosition(at);
}

}  // namespace corvane
