#include "ui/CanvasFitting.h"

#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/ui/Canvas.h"

namespace corvane {

namespace {
engine::Display& TheDisplay() { return engine::Driver::Current().GetDisplay(); }
}  // namespace

void ExtraWideScreenCanvasScaler::Bind(engine::Binding& bind) {
  bind.Value("aspectRatioThreshold", aspectRatioThreshold, aspectRatioThreshold);
}

void ExtraWideScreenCanvasScaler::OnCreated() {
  resized_ = TheDisplay().OnResize([this] { Fit(); });
  Fit();
}

void ExtraWideScreenCanvasScaler::Fit() {
  const engine::Vec2 display = TheDisplay().Size();
  if (engine::Canvas* canvas = engine::Canvas::On(Object()))
    canvas->SetMatch(display.x >= display.y * aspectRatioThreshold ? 0.5f : 0);
}

void SetCanvasBounds::Bind(engine::Binding& bind) { bind("panel", panel, engine::Need::Optional); }

void SetCanvasBounds::OnStarted() {
  resized_ = TheDisplay().OnResize([this] { Fit(); });
  Fit();
}

void SetCanvasBounds::Fit() {
  if (!panel) return;
  const engine::Vec2 whole = TheDisplay().Size();
  const engine::Rect safe = TheDisplay().SafeArea();
  engine::Place place = panel->GetPlace();
  place.anchorMin = {safe.x / whole.x, safe.y / whole.y};
  place.anchorMax = {safe.Right() / whole.x, safe.Top() / whole.y};
  panel->SetPlace(place);
}

engine::Ref<RootCanvasHelper> RootCanvasHelper::instance;

void RootCanvasHelper::Bind(engine::Binding& bind) {
  bind("upperRightAnchor", upperRightAnchor, engine::Need::Optional);
  bind("lowerLeftAnchor", lowerLeftAnchor, engine::Need::Optional);
}

void RootCanvasHelper::OnCreated() { instance = this; }

}  // namespace corvane
