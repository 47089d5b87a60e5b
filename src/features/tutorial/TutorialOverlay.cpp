#include "features/tutorial/TutorialOverlay.h"

#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Rect;
using engine::SceneObject;
using engine::Vec2;

namespace {

constexpr float margin = 12;  // distance to the edges of the screen, and between an object and its text
constexpr float glow = 30;    // size of the glow around an object
constexpr float fadeTime = 0.2f;
constexpr float leastDark = 0.001f;  // taps pass through fully transparent objects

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

void TutorialOverlay::OnCreated() {
  tooltipButton_->onClick.Add([this] {
    if (releasedByButton) releasedByButton->Release();
  });
  StandAside();
  Refresh();
}

void TutorialOverlay::Reset() {
  blockedFor_ = 0;
  StandAside();
}

void TutorialOverlay::StandAside() {
  HideWords();
  SetShade(Shade::None);
}

void TutorialOverlay::HideWords() {
  lifts_.clear();
  for (const auto& arrow : arrowInstances_) arrow->Destroy();
  arrowInstances_.clear();
  tooltipBox_->SetActive(false);
}

Rect TutorialOverlay::BoxOf(const SceneObject& target) const {
  const engine::Canvas* canvas = engine::Canvas::Of(target);
  const Rect box = target.CanvasRect();
  const Vec2 corner = canvas->ToPixels({box.x, box.y}), size = canvas->ToPixels(box.Size());
  return FromPixels({corner.x, corner.y, size.x, size.y});
}

Rect TutorialOverlay::FromPixels(Rect display) const {
  const float units = 1 / engine::Canvas::Of(Object())->PixelsPerUnit();
  return {display.x * units, display.y * units, display.width * units, display.height * units};
}

// --- darkness ---

void TutorialOverlay::SetShade(Shade shade) {
  if (std::exchange(shade_, shade) == shade) return;
  if (!IsWaiting() && shade != Shade::None) blockedFor_ = 0;
  Refresh();
}

void TutorialOverlay::Refresh() {
  if (shade_ == Shade::None) dark_ = leastDark;
  uiRoot_->SetActive(tempHidden_.expired());
  spotlightRoot_->Object().SetActive(shade_ != Shade::None && blockedFor_ < patience);
  spotlightRoot_->SetOpacity(dark_);
  spotlightSpotCover_->SetActive(shade_ != Shade::Hole);
  spotlightGlow_->SetActive(shade_ == Shade::LiftedWithGlow);
  for (const auto& part :
       {spotlightSpot_, spotlightTop_, spotlightMiddleLeft_, spotlightMiddleRight_, spotlightBottom_})
    part->SetActive(shade_ == Shade::Hole);
}

void TutorialOverlay::OnStep() {
  if (shade_ == Shade::None) return;
  const auto seconds = static_cast<float>(engine::Driver::Current().UnscaledDeltaTime());
  const float wanted = shade_ == Shade::BlocksUnseen ? leastDark : 1, change = seconds / fadeTime;
  dark_ = std::clamp(wanted, dark_ - change, dark_ + change);
  spotlightRoot_->SetOpacity(dark_);
  if (!IsWaiting() || blockedFor_ >= patience) return;
  // The player must always be able to answer dialogs.
  blockedFor_ = ScreenDirector::Director().CurrentDialog() ? patience : blockedFor_ + seconds;
  if (blockedFor_ >= patience) Refresh();
}

void TutorialOverlay::ShowInputBlocker(bool useClear) {
  HideWords();
  SetShade(useClear ? Shade::BlocksUnseen : Shade::Blocks);
}

std::shared_ptr<void> TutorialOverlay::TempHideInputBlocker() {
  std::shared_ptr<void> hold = tempHidden_.lock();
  if (!hold) {
    hold = std::shared_ptr<void>(this, Bound(this, [this](void*) { Refresh(); }));
    tempHidden_ = hold;
    Refresh();
  }
  return hold;
}

void TutorialOverlay::Lift(const std::vector<SceneObject*>& targets, bool tappable, SpotlightType type) {
  const auto isLifted = [](const auto& lift, const SceneObject* target) { return lift->Object() == target; };
  if (!std::ranges::equal(lifts_, targets, isLifted)) {
    lifts_.clear();
    for (SceneObject* target : targets)
      lifts_.push_back(
          std::make_unique<engine::Lift>(*target, spotlightRoot_->Object(), tappable && target == targets.front()));
  }
  const Rect box = BoxOf(*targets.front());
  Put(*spotlightGlow_, {box.x - glow, box.y - glow, box.width + 2 * glow, box.height + 2 * glow});
  SetShade(type == SpotlightType::InputBlocker ? Shade::Lifted : Shade::LiftedWithGlow);
}

void TutorialOverlay::ShowSpotlightAt(Rect box) {
  const engine::Canvas& canvas = *engine::Canvas::Of(Object());
  const auto round = [&](Vec2 at) {  // rounded to pixels to avoid gaps between the panels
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

// --- arrows and texts ---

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
    if (best && covered > leastCovered - 1) continue;  // differences below one unit come from rounding
    best = {box, side};
    leastCovered = covered;
  }
  return *best;
}

void TutorialOverlay::ShowArrowsAt(Placement placement, const std::vector<Rect>& things) {
  while (arrowInstances_.size() < things.size()) {
    arrowInstances_.emplace_back(&arrow_.Copy(uiRoot_.Get()).Object());
    arrowInstances_.back()->SetActive(true);
  }
  for (std::size_t i = 0; i < things.size(); ++i) {
    SceneObject& arrow = *arrowInstances_[i];
    const Found found = FindRoom(placement, things[i], arrow.GetPlace().size, 0);
    engine::Place place = arrow.GetPlace();  // the picture shows an arrow that points up, to be placed below
    place.rotation = found.side == Placement::Top     ? 180.0f
                     : found.side == Placement::Left  ? -90.0f
                     : found.side == Placement::Right ? 90.0f
                                                      : 0.0f;
    arrow.SetPlace(place);
    Put(arrow, found.box);
  }
}

Vec2 TutorialOverlay::SetTooltip(const std::string& textID, const std::string& buttonTextID) {
  NullSafeSetTextFromLoc(tooltipText_, textID);
  tooltipButton_->Object().SetActive(!buttonTextID.empty());
  if (!buttonTextID.empty()) NullSafeSetTextFromLoc(tooltipButton_->Caption(), buttonTextID);
  tooltipBox_->SetActive(!textID.empty());
  tooltipBox_->SetAsLastSibling();
  return tooltipBox_->Size();
}

void TutorialOverlay::ShowTooltipAt(Placement placement, Rect thing, Vec2 extraOffset, const std::string& textID,
                                    const std::string& buttonTextID) {
  const Vec2 size = SetTooltip(textID, buttonTextID);
  for (const auto& arrow : arrowInstances_) thing = Around(thing, BoxOf(*arrow));
  Rect box = FindRoom(placement, thing, size, margin).box;
  box.x += extraOffset.x;
  box.y += extraOffset.y;
  Put(*tooltipBox_, box);
}

void TutorialOverlay::ShowTooltip(const std::string& textID, const std::string& buttonTextID) {
  const Vec2 size = SetTooltip(textID, buttonTextID);
  const Vec2 canvas = engine::Canvas::Of(Object())->Size();
  Put(*tooltipBox_, {(canvas.x - size.x) / 2, canvas.y * 0.85f - size.y / 2, size.x, size.y});
}

}  // namespace corvane
