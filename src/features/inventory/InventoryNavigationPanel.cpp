#include "features/inventory/InventoryNavigationPanel.h"

#include <algorithm>

#include "engine/Driver.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "features/inventory/events.h"

namespace corvane {
namespace {

constexpr float scrollFullSpeed = 0.2f;  // seconds for the whole way
constexpr float beyondTheEdge = 5;

// Thresholds for the panel, as fractions of the list or in units.
constexpr float slack = 0.2f;
constexpr float nearTop = 0.95f, nearEnd = 0.01f;
constexpr float hiddenAfter = 450, longList = 600, glideSpeed = 5000;

}  // namespace

void InventoryNavigationPanel::OnStarted() {
  initialY_ = Object().GetPlace().position.y;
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

float InventoryNavigationPanel::MaxScrollAmount() const { return Object().Size().y + beyondTheEdge; }

float InventoryNavigationPanel::GetVisibilityPct() const {
  return 1 - (Object().GetPlace().position.y - initialY_) / MaxScrollAmount();
}

void InventoryNavigationPanel::internalSetScrollVisibility(float pct) {
  const float hidden = 1 - std::clamp(pct, 0.0f, 1.0f);
  Object().SetPosition({Object().GetPlace().position.x, initialY_ + hidden * MaxScrollAmount()});
}

bool NavigationFollowsList::HasToFollow(const engine::ScrollView& list) const {
  return glides_ || list.Scrolled().y != scrolled_;
}

void NavigationFollowsList::Follow(InventoryNavigationPanel& panel, engine::ScrollView& list, float height) {
  if (glides_) {
    const float step = static_cast<float>(engine::Driver::Current().DeltaTime()) * glideSpeed;
    list.ScrollTo({0, std::max(list.Scrolled().y - step, 0.0f)});
    glides_ = list.Scrolled().y > 0;
  }
  scrolled_ = list.Scrolled().y;
  const float range = std::max(height - list.Object().Size().y, 1.0f);
  const float at = std::clamp(1 - scrolled_ / range, 0.0f, 1.0f);
  const float way = at - std::exchange(previous_, at);
  if (way == 0 || glides_) return;
  const auto slide = [&] {
    const float target = panel.GetVisibilityPct() + way * height / hiddenAfter;
    if (target >= 0) panel.SetScrollVisibility(target);
  };
  if (way < 0) {
    if (at > nearEnd) {
      if (at < endOfWayUp_ - slack) slide();
    } else if (height > longList) {
      panel.Hide();
    }
    endOfWayDown_ = at;
  } else {
    if (at >= nearTop)
      panel.Unhide();
    else if (at > endOfWayDown_ + slack)
      slide();
    endOfWayUp_ = at;
  }
}

}  // namespace corvane
