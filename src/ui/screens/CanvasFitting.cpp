/*
 * Adapts the canvas to the shape of the display, at creation and after each resize, and publishes
 * the anchors of the root canvas through a static reference.
 */
#include "ui/screens/CanvasFitting.h"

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
  // The handler above only reacts to later changes, so the first fit is done here.
  Fit();
}

void ExtraWideScreenCanvasScaler::Fit() {
  const engine::Vec2 display = TheDisplay().Size();
  // With a threshold of 2, 2400x1080 gives 2400 >= 2160 and a match of 0.5, while 1920x1080 gives
  // 0.
  if (engine::Canvas* canvas = engine::Canvas::On(Object()))
    canvas->SetMatch(display.x >= display.y * aspectRatioThreshold ? 0.5f : 0);
}

engine::Ref<RootCanvasHelper> RootCanvasHelper::instance;

void RootCanvasHelper::Bind(engine::Binding& bind) {
  bind("upperRightAnchor", upperRightAnchor, engine::Need::Optional);
  bind("lowerLeftAnchor", lowerLeftAnchor, engine::Need::Optional);
}

void RootCanvasHelper::OnCreated() { instance = this; }

}  // namespace corvane
