/*
 * Lets the player pick a floor with the arrows or a tap and start it with the go button. These
 * inputs, except the go button, lead to Select, which stores the index in the cell and in the
 * region, then calls Refresh. Refresh clamps the index, updates the buttons and sets isScrolling_,
 * after which OnStep moves the row a little per frame until it stops. The row of floors is visible
 * only while the region is available and no raid progress is shown.
 */
#include "features/worldmap/temples/TempleRegionDifficultySelectorCell.h"

#include <cmath>

#include "account/ClientAccountData.h"
#include "engine/Driver.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "features/worldmap/regions/WorldMap.h"
#include "ui/controls/SafeSetActive.h"

namespace corvane {
namespace {

float MiddleOf(const engine::SceneObject& object) { return object.CanvasRect().Center().x; }

}  // namespace

void TempleRegionDifficultySelectorCell::Bind(engine::Binding& bind) {
  TempleRegionCell::Bind(bind);
  bind("leftButton", leftButton);
  bind("rightButton", rightButton);
  bind("goButton", goButton);
  bind("buttonLayout", buttonLayout, engine::Need::Optional);
  bind.Value("scrollSpeed", scrollSpeed, 450);
  bind.Value("AllowScrolling", AllowScrolling, true);
  bind.Value("NON_RANKED_FLOORS", NON_RANKED_FLOORS, 6);
}

void TempleRegionDifficultySelectorCell::OnCreated() {
  TempleRegionCell::OnCreated();
  leftButton->onClick.Add([this] { Select(selectedIndex_ - 1); });
  rightButton->onClick.Add([this] { Select(selectedIndex_ + 1); });
  // Relies on Refresh, which disables the button unless the selected floor exists and is unlocked;
  // at() would throw for an index outside the list.
  goButton->onClick.Add([this] { nodeVisList.at(static_cast<std::size_t>(selectedIndex_))->OnNodeClicked(); });
  for (std::size_t i = 0; i < nodeVisList.size(); ++i)
    nodeVisList[i]->onTapped = [this, i] { Select(static_cast<std::int32_t>(i)); };
  SetNodeVisSprites(NON_RANKED_FLOORS, 2);
}

// With 6 and 2, indexes 0 to 5 get "floor1" to "floor6", and index 6 gets "floorrank2" because 6 +
// 2 - 6 = 2. The first number is also kept for SetUpNodes, so pictures and labels change over at
// the same floor.
void TempleRegionDifficultySelectorCell::SetNodeVisSprites(std::int32_t nonrankedFloors, std::int32_t startRank) {
  NON_RANKED_FLOORS = nonrankedFloors;
  for (std::int32_t i = 0; i < static_cast<std::int32_t>(nodeVisList.size()); ++i)
    nodeVisList[static_cast<std::size_t>(i)]->SetPictures(
        i < nonrankedFloors ? "floor" + std::to_string(i + 1)
                            : "floorrank" + std::to_string(i + startRank - nonrankedFloors));
}

void TempleRegionDifficultySelectorCell::SetView() {
  TempleRegionCell::SetView();
  // Comes after the base call, which sets templeRegion_ for the new key; before it, the selection
  // would be taken from the previous region.
  RefreshNodes();
}

void TempleRegionDifficultySelectorCell::SetUpNodes() {
  TempleRegionCell::SetUpNodes();
  for (std::int32_t i = 0; i < static_cast<std::int32_t>(nodeVisList.size()); ++i)
    nodeVisList[static_cast<std::size_t>(i)]->SetLevelNumber(i + 1, i < NON_RANKED_FLOORS);
  Refresh();
}

void TempleRegionDifficultySelectorCell::RefreshNodes() {
  Select(templeRegion_ && templeRegion_->selectedNode ? *templeRegion_->selectedNode : LastAttempted());
}

std::int32_t TempleRegionDifficultySelectorCell::LastAttempted() const {
  return LocalPlayer().Get<WorldMap>().GetTempleProgress(regionKey_).recentAttemptedIndex;
}

void TempleRegionDifficultySelectorCell::Select(std::int32_t index) {
  selectedIndex_ = index;
  // Keeps the choice in the region, so RefreshNodes finds it again in a later SetView. The value
  // is stored as given; the clamping in Refresh affects selectedIndex_ alone.
  if (templeRegion_) templeRegion_->selectedNode = index;
  Refresh();
}

void TempleRegionDifficultySelectorCell::Refresh() {
  UpdateNodeContainerState();
  const auto buttons = static_cast<std::int32_t>(nodeVisList.size());
  const std::int32_t floors = templeRegion_ ? std::min(templeRegion_->GetNodeCount(), buttons) : 0;
  // With 5 floors an index of 7 becomes 4. With no floors the upper bound is -1, and the outer max
  // turns that into 0, so the index is never negative.
  selectedIndex_ = std::max(0, std::min(selectedIndex_, floors - 1));
  for (std::int32_t i = 0; i < buttons; ++i) nodeVisList[static_cast<std::size_t>(i)]->SetSelected(i == selectedIndex_);
  const BasicNodeVis* selected = floors > 0 ? nodeVisList[static_cast<std::size_t>(selectedIndex_)].Get() : nullptr;
  goButton->SetInteractable(isAvailable_ && selected && selected->IsUnlocked());
  leftButton->SetInteractable(selectedIndex_ > 0);
  rightButton->SetInteractable(selectedIndex_ < floors - 1);
  isScrolling_ = selected && AllowScrolling && buttonLayout;
}

void TempleRegionDifficultySelectorCell::OnStep() {
  TempleRegionCell::OnStep();
  if (isScrolling_) Scroll();
}

void TempleRegionDifficultySelectorCell::Scroll() {
  const engine::SceneObject& selected = nodeVisList[static_cast<std::size_t>(selectedIndex_)]->Object();
  const engine::Vec2 before = buttonLayout->Scrolled();
  const float way = MiddleOf(selected) - MiddleOf(buttonLayout->Object());
  // Limits the step to the remaining distance so that the row does not overshoot. At speed 450 and
  // a frame of 0.02 seconds the step is at most 9; once centred it is 0, the position stays the
  // same and scrolling ends below.
  const float step = std::min(std::abs(way), scrollSpeed * static_cast<float>(engine::Driver::Current().DeltaTime()));
  buttonLayout->ScrollTo({before.x + std::copysign(step, way), before.y});
  // The first and last floors cannot be centred.
  isScrolling_ = !buttonLayout->Dragging() && buttonLayout->Scrolled().x != before.x;
}

void TempleRegionDifficultySelectorCell::UpdateNodeContainerState() {
  SafeSetActive(nodesContainer, isAvailable_ && !isProgressMode());
}

void TempleRegionDifficultySelectorCell::SetView_IsAvailable(bool available) {
  isAvailable_ = available;
  UpdateNodeContainerState();
}

// Ignores the argument, since the container follows isAvailable_ and the progress mode whichever
// caller asks.
void TempleRegionDifficultySelectorCell::SetNodeContainerActive(bool) { UpdateNodeContainerState(); }

void TempleRegionDifficultySelectorCell::SetProgressBarShowing(bool showing) {
  // The base call must come first because it sets the mode that UpdateNodeContainerState reads.
  TempleRegionCell::SetProgressBarShowing(showing);
  UpdateNodeContainerState();
}

}  // namespace corvane
