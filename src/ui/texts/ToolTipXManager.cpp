#include "ui/texts/ToolTipXManager.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/Touch.h"
#include "ui/texts/ToolTipXController.h"

namespace corvane {

using engine::Vec2;

namespace {
engine::Ref<ToolTipXManager> toolTips;
}

void ToolTipXManager::Bind(engine::Binding& bind) {
  bind("tooltip", tooltip_);
  bind("title", title_);
  bind("desc", desc_);
}

void ToolTipXManager::OnCreated() {
  toolTips = this;
  widest_ = tooltip_->GetPlace().size.x;
  tooltip_->SetActive(false);
}

ToolTipXManager* ToolTipXManager::Instance() { return toolTips.Get(); }

void ToolTipXManager::StateOn(const ToolTipXController& controller) {
  if (controller.Title().empty() && controller.Desc().empty()) return;
  for (const auto& [label, text] : {std::pair(title_, controller.Title()), {desc_, controller.Desc()}}) {
    label->SetText(text);
    label->Object().SetActive(!text.empty());
  }
  tooltip_->SetActive(true);
  const float width = std::min(engine::Layout::WishedWidth(*tooltip_).preferred, widest_);
  tooltip_->SetSize({width, tooltip_->GetPlace().size.y});
  tooltip_->SetPosition(PlaceAbove(controller.Object(), tooltip_->Size()));
  reading_.Stop();
  reading_ = Run(KeepFromClicking());
}

void ToolTipXManager::StateOff() {
  reading_.Stop();
  tooltip_->SetActive(false);
}

/// A long press for a tooltip must not click the button.
engine::Routine ToolTipXManager::KeepFromClicking() {
  co_await engine::RealSeconds(0.5);
  engine::Touch::DropClicks();
}

/// Returns the distance from the centre of the display to that of the tooltip.
Vec2 ToolTipXManager::PlaceAbove(const engine::SceneObject& control, Vec2 size) const {
  const engine::Canvas *own = engine::Canvas::Of(Object()), *other = engine::Canvas::Of(control);
  const float units = own && other ? other->PixelsPerUnit() / own->PixelsPerUnit() : 1;
  const engine::Rect around = Object().CanvasRect(), pressed = control.CanvasRect();
  const Vec2 above = Vec2{pressed.Center().x, pressed.Top()} * units - around.Center();
  Vec2 at = above + Vec2{0, size.y / 2};
  // If the tooltip is larger than the display, its right and lower edges stay visible.
  const Vec2 room = (around.Size() - size) * 0.5f;
  at.x = std::min(std::max(at.x, -room.x), room.x);
  at.y = std::max(std::min(at.y, room.y), -room.y);
  return at;
}

}  // namespace corvane
