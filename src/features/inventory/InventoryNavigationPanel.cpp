#include "features/inventory/InventoryNavigationPanel.h"

#include <algorithm>

#include "engine/Driver.h"
#include "engine/ui/Button.h"
#include "features/inventory/events.h"

namespace corvane {
namespace {

constexpr float scrollFullSpeed = 0.2f;  // seconds from one end to the other
constexpr float beyondTheEdge = 5;

}  // namespace

void InventoryNavigationPanel::OnStarted() {
  initialY_ = Object().GetPlace().position.y;
  maxScrollAmount_ = Object().Size().y + beyondTheEdge;
  Object().GetOrAdd<engine::Button>().onClick.Add([this] {
    Unhide();
    EventManager::Fire(SetNavPanelClickedEvent());
  });
}

void InventoryNavigationPanel::OnStep() {
  const float way = scrollVisibilityTarget_ - GetVisibilityPct();
  if (way == 0) return;
  const float step = static_cast<float>(engine::Driver::Current().DeltaTime()) / scrollFullSpeed;
  internalSetScrollVisibility(scrollVisibilityTarget_ - way + std::clamp(way, -step, step));
}

void InventoryNavigationPanel::SetScrollVisibility(float pct) { scrollVisibilityTarget_ = std::clamp(pct, 0.0f, 1.0f); }

float InventoryNavigationPanel::GetVisibilityPct() const {
  return maxScrollAmount_ > 0 ? 1 - (Object().GetPlace().position.y - initialY_) / maxScrollAmount_ : 1;
}

void InventoryNavigationPanel::internalSetScrollVisibility(float pct) {
  const float hidden = 1 - std::clamp(pct, 0.0f, 1.0f);
  Object().SetPosition({Object().GetPlace().position.x, initialY_ + hidden * maxScrollAmount_});
}

}  // namespace corvane
