/*
 * Anchors a panel to the safe area of the display, once at the start and again after each resize.
 */
#include "engine/ui/SetCanvasBounds.h"

#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/drawing/Display.h"

namespace engine {

void SetCanvasBounds::Bind(Binding& bind) {
  bind("panel", panel, Need::Optional);
  // Without a bound panel, the component fits its own object.
  if (!panel) panel = &Object();
}

void SetCanvasBounds::OnStarted() {
  resized_ = Driver::Current().GetDisplay().OnResize([this] { Fit(); });
  Fit();
}

void SetCanvasBounds::Fit() {
  if (!panel) return;  // destroyed
  const Display& display = Driver::Current().GetDisplay();
  const Vec2 whole = display.Size();
  const Rect safe = display.SafeArea();
  Place place = panel->GetPlace();
  // Anchors are fractions: a safe area that starts 100 pixels into 2000 gives 0.05.
  place.anchorMin = {safe.x / whole.x, safe.y / whole.y};
  place.anchorMax = {safe.Right() / whole.x, safe.Top() / whole.y};
  panel->SetPlace(place);
}

}  // namespace engine
