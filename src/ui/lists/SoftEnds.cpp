#include "ui/lists/SoftEnds.h"

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"

namespace corvane {

void SoftEnds::Bind(engine::Binding& bind) { bind("more", more_, engine::Need::Optional); }

void SoftEnds::OnLateStep() {
  auto* view = Object().Get<engine::ScrollView>();
  if (!view || !view->Content()) return;
  // A list that need not scroll would only block taps on the scene behind it.
  view->SetEnabled(view->Hidden().y > 0 || std::abs(view->Scrolled().y) > 1);
  const float below = view->Hidden().y - view->Scrolled().y;
  if (more_) more_->SetActive(view->Content()->ActiveSelf() && below > 20);
  const float lower = std::max(below, 0.0f), upper = lower + Object().Size().y;
  for (engine::SceneObject* icon : view->Content()->Children()) {
    const engine::Rect& where = engine::Layout::Where(*icon);
    const float shown = std::min(where.Top(), upper) - std::max(where.y, lower);
    // Almost hidden icons are completely transparent.
    const float part = where.height > 0 ? std::clamp(1.4f * shown / where.height - 0.4f, 0.0f, 1.0f) : 1;
    if (part < 1 || icon->Get<engine::CanvasGroup>()) icon->GetOrAdd<engine::CanvasGroup>().SetOpacity(part);
  }
}

}  // namespace corvane
