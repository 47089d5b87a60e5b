/*
 * Connects display, input and tweens to the driver's steps and paints the canvases when something
 * changed.
 */
#include "engine/ui/Elements.h"

#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Touch.h"
#include "engine/ui/Tween.h"

namespace engine {

Elements::Elements(Driver& driver) : driver_(driver) {
  Register();
  Touch::Start();
  driver.GetDisplay().beforePicture = [this] { Show(); };
  Canvas::Repaint();
  holds_ = {driver.GetDisplay().OnResize(Canvas::DisplayResized), driver.OnStep(Phase::Input, Touch::TakeEvents),
            driver.OnStep(Phase::Update, Tween::StepAll)};
}

Elements::~Elements() {
  // The callback captures `this`, so it must not outlive the object.
  driver_.GetDisplay().beforePicture = nullptr;
  Tween::StopAll();
  Touch::Stop();
}

void Elements::Paint() {
  Display& display = driver_.GetDisplay();
  // The exchange uses up `keepsPicture`, so it skips a single call.
  if (std::exchange(display.keepsPicture, false) || (!Canvas::Changed() && display.IsComplete())) return;
  shown_ = false;
  if (display.IsWatched()) return Show();
  list_.Clear();
  Canvas::PaintAll(list_);
}

void Elements::Show() {
  // Shows at most one picture per Paint, even if the display asks again.
  if (std::exchange(shown_, true)) return;
  list_.Clear();
  Canvas::PaintAll(list_);
  driver_.GetDisplay().Show(list_);
}

}  // namespace engine
