#include "features/tutorial/TutorialOverlay.h"

#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Rect;
using engine::SceneObject;
using engine::Vec2;

namespace {

constexpr float margin = 12;  // to the edges of the screen, and between a thing and what is said of it

engine::Ref<TutorialOverlay> overlay;

void Put(SceneObject& part, Rect box) {
  engine::Place place = part.GetPlace();
  place.anchorMin = place.anchorMax = {0, 0};
  place.position = {box.x + place.pivot.x * box.width, box.y + place.pivot.y * box.height};
  place.size = box.Size();
  part.SetPlace(place);
}

Rect Around(Rect a, Rect b) {
  const float left = std::min(a.x, b.x), low = std::min(a.y, b.y);
  return {left, low, std::max(a.Right(), b.Right()) - left, std::max(a.Top(), b.Top()) - low};
}

Rect Beside(Placement side, Rect thing, Vec2 size, float gap) {
  const Vec2 away = (thing.Size() + size) * 0.5f + Vec2{gap, gap};
  const Vec2 way = side == Placement::Left    ? Vec2{-away.x, 0}
                   : side == Placement::Right ? Vec2{away.x, 0}
                   : side == Placement::Top   ? Vec2{0, away.y}
                                              : Vec2{0, -away.y};
  const Vec2 corner = thing.Center() + way - size * 0.5f;
  return {corner.x, corner.y, size.x, size.y};
}

}  // namespace

TutorialOverlay* TutorialOverlay::Find() { return overlay.Get(); }

TutorialOverlay* TutorialOverlay::Get() {
  if (!overlay && ScreenDirector::ScreenDirectorIsInitialized()) {
    SceneObject& made =
        engine::Templates::Build("TutorialOverlay", CorvaneScreenDirector::Director().tutorialOverlay.Get());
    made.SetActive(true);
    overlay = made.Get<TutorialOverlay>();
  }
  return overlay.Get();
}

void TutorialOverlay::Bind(engine::Binding& bind) {
  bind("uiRoot", uiRoot_);
  bind("spotlight_root", spotlightRoot_);
  bind("spotlight_spot", spotlightSpot_);
  bind("spotlight_spotCover", spotlightSpotCover_);
  bind("spotlight_glow", spotlightGlow_);
  bind("spotlight_top", spotlightTop_);
  bind("spotlight_middleLeft", spotlightMiddleLeft_);
  bind("spotlight_middleRight", spotlightMiddleRight_);
  bind("spotlight_bottom", spotlightBottom_);
  bind("tooltipBox", tooltipBox_);
  bind("tooltipText", tooltipText_);
  bind("tooltipButton", tooltipButton_);
  bind("arrow", arrow_);
}

void TutorialOverlay::OnCreated() { Reset(); }

void TutorialOverlay::Reset() {
  lifts_.clear();
  for (const auto& arrow : arrowInstances_)
    if (arrow) arrow->Destroy();
  arrowInstances_.clear();
  pointedAt_ = {};
  tooltipBox_->SetActive(false);
  SetShade(Shade::None);
}

Rect TutorialOverlay::BoxOf(const SceneObject& target) const {
  const engine::Canvas *own = engine::Canvas::Of(Object()), *other = engine::Canvas::Of(target);
  const float units = own && other ? other->PixelsPerUnit() / own->PixelsPerUnit() : 1;
  const Rect box = target.CanvasRect();
  return {box.x * units, box.y * units, box.width * units, box.height * units};
}

// --- the dark ---

void TutorialOverlay::SetShade(Shade shade) {
  const bool blocked = shade == Shade::Clear || shade == Shade::Whole;
  if (!blocked || (shade_ != Shade::Clear && shade_ != Shade::Whole)) blockedFor_ = 0;
  shade_ = shade;
  Refresh();
}

void TutorialOverlay::Refresh() {
  const bool gaveWay = blockedFor_ >= patience;
  uiRoot_->SetActive(tempHidden_.expired());
  spotlightRoot_->Object().SetActive(shade_ != Shade::None && !gaveWay);
  spotlightRoot_->SetOpacity(shade_ == Shade::Clear ? 0 : 1);
  spotlightSpotCover_->SetActive(shade_ != Shade::Hole);
  spotlightGlow_->SetActive(shade_ == Shade::Around);
  for (const auto& part :
       {spotlightSpot_, spotlightTop_, spotlightMiddleLeft_, spotlightMiddleRight_, spotlightBottom_})
    part->SetActive(shade_ == Shade::Hole);
}

void TutorialOverlay::OnStep() {
  if ((shade_ != Shade::Clear && shade_ != Shade::Whole) || blockedFor_ >= patience) return;
  blockedFor_ += static_cast<float>(engine::Driver::Current().UnscaledDeltaTime());
  if (blockedFor_ >= patience) Refresh();
}

void TutorialOverlay::ShowInputBlocker(bool useClear) { SetShade(useClear ? Shade::Clear : Shade::Whole); }

std::shared_ptr<void> TutorialOverlay::TempHideInputBlocker() {
  std::shared_ptr<void> hold = tempHidden_.lock();
  if (!hold) {
    hold = std::shared_ptr<void>(this, Bound(this, [this](void*) { Refresh(); }));
    tempHidden_ = hold;
    Refresh();
  }
  return hold;
}

void TutorialOverlay::Lift(SceneObject& target, SpotlightType type) {
  lifts_.push_back(std::make_unique<engine::Lift>(target, spotlightRoot_->Object()));
  const Rect box = BoxOf(target);
  Put(*spotlightGlow_, {box.x - 40, box.y - 40, box.width + 80, box.height + 80});
  SetShade(type == SpotlightType::InputBlocker ? Shade::Whole : Shade::Around);
}

void TutorialOverlay::ShowSpotlightAt(Rect box) {
  const engine::Canvas& canvas = *engine::Canvas::Of(Object());
  const auto round = [&](Vec2 at) {  // no seams between the panels
    const Vec2 pixels = canvas.ToPixels(at);
    return canvas.FromPixels({std::round(pixels.x), std::round(pixels.y)});
  };
  const Vec2 low = round({box.x, box.y}), high = round({box.Right(), box.Top()}), whole = canvas.Size();
  Put(*spotlightSpot_, {low.x, low.y, high.x - low.x, high.y - low.y});
  Put(*spotlightTop_, {0, high.y, whole.x, std::max(0.0f, whole.y - high.y)});
  Put(*spotlightBottom_, {0, 0, whole.x, std::max(0.0f, low.y)});
  Put(*spotlightMiddleLeft_, {0, low.y, std::max(0.0f, low.x), high.y - low.y});
  Put(*spotlightMiddleRight_, {high.x, low.y, std::max(0.0f, whole.x - high.x), high.y - low.y});
  SetShade(Shade::Hole);
}

// --- what points at it ---

TutorialOverlay::Found TutorialOverlay::FindRoom(Placement wanted, Rect thing, Vec2 size, float gap) const {
  const Rect safe = engine::Canvas::Of(Object())->SafeArea();
  const Rect room{safe.x + margin, safe.y + margin, safe.width - 2 * margin, safe.height - 2 * margin};
  const Placement opposite = wanted == Placement::Left    ? Placement::Right
                             : wanted == Placement::Right ? Placement::Left
                             : wanted == Placement::Top   ? Placement::Bottom
                                                          : Placement::Top;
  std::optional<Found> best;
  float leastCovered = 0;
  for (const Placement side :
       {wanted, opposite, Placement::Top, Placement::Bottom, Placement::Left, Placement::Right}) {
    Rect box = Beside(side, thing, size, gap);
    box.x = std::max(room.x, std::min(box.x, room.Right() - size.x));
    box.y = std::max(room.y, std::min(box.y, room.Top() - size.y));
    const Vec2 common = box.Intersected(thing).Size();
    const float covered = common.x * common.y;
    if (best && covered >= leastCovered) continue;
    best = {box, side};
    leastCovered = covered;
  }
  return *best;
}

void TutorialOverlay::ShowArrowAt(Placement placement, Rect beside, Vec2 extraOffset) {
  SceneObject& arrow = arrow_.Copy(uiRoot_.Get()).Object();
  Found found = FindRoom(placement, beside, arrow.GetPlace().size, 0);
  found.box.x += extraOffset.x;
  found.box.y += extraOffset.y;
  Put(arrow, found.box);
  engine::Place place = arrow.GetPlace();  // as drawn it points up, from below
  place.rotation = found.side == Placement::Top     ? 180.0f
                   : found.side == Placement::Left  ? -90.0f
                   : found.side == Placement::Right ? 90.0f
                                                    : 0.0f;
  arrow.SetPlace(place);
  arrow.SetActive(true);
  arrowInstances_.emplace_back(&arrow);
  pointedAt_ = Around(pointedAt_.IsEmpty() ? beside : pointedAt_, found.box);
}

Vec2 TutorialOverlay::SetTooltip(const std::string& textID, const std::string& buttonTextID) {
  NullSafeSetTextFromLoc(tooltipText_, textID);
  tooltipButton_->Object().SetActive(!buttonTextID.empty());
  if (!buttonTextID.empty()) NullSafeSetTextFromLoc(tooltipButton_->Caption(), buttonTextID);
  tooltipBox_->SetActive(!textID.empty());
  tooltipBox_->SetAsLastSibling();
  return tooltipBox_->Size();
}

void TutorialOverlay::ShowTooltipAt(Placement placement, Rect beside, Vec2 extraOffset, const std::string& textID,
                                    const std::string& buttonTextID) {
  const Vec2 size = SetTooltip(textID, buttonTextID);
  if (!pointedAt_.IsEmpty()) beside = Around(beside, pointedAt_);
  Rect box = FindRoom(placement, beside, size, margin).box;
  box.x += extraOffset.x;
  box.y += extraOffset.y;
  Put(*tooltipBox_, box);
}

void TutorialOverlay::ShowTooltip(const std::string& textID, const std::string& buttonTextID) {
  const Vec2 size = SetTooltip(textID, buttonTextID);
  const Vec2 corner = (engine::Canvas::Of(Object())->Size() - size) * 0.5f;
  Put(*tooltipBox_, {corner.x, corner.y, size.x, size.y});
}

}  // namespace corvane
