/*
 * Takes each text from the pool of its type or copies the template, fills it, and then either
 * begins it or leaves a delay for OnStep to count down. When a text begins, it measures its
 * letters, and MakeRoom settles its place among those in shown_. The layout compares goals, the
 * places at the end of the rise, while Go moves the objects towards them step by step. Finished
 * texts are hidden and return to free_, still under their last container.
 */
#include "ui/texts/FloatyTextManager.h"

#include <algorithm>

#include "assets/SpriteLoaderManager.h"
#include "engine/Driver.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/StarWidget.h"

namespace corvane {
namespace {

constexpr float fadeTime = 0.12f, popTime = 0.16f;
constexpr float pushSpeed = 600;  // units per second
constexpr float readTime = 0.5f;
constexpr float gap = 12;  // minimum distance between neighbours, which could otherwise be read as one number

bool StandOverEachOther(const engine::Rect& a, const engine::Rect& b) { return a.x < b.Right() && b.x < a.Right(); }

}  // namespace

void FloatyTextPrefab::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("text", text_);
  bind("image", image_, Optional);
  bind("stars", stars_, Optional);
  bind.Value("rise", rise_, 60);
  bind.Value("life", life_, 1.2f);
  bind.Value("pop", pop_, 1.3f);
}

void FloatyTextPrefab::setText(const std::string& text) { text_->SetText(text); }

void FloatyTextPrefab::setImage(const std::string& bundle, const std::string& asset) {
  SafeSetActive(image_, !bundle.empty() && !asset.empty());
  if (!bundle.empty() && !asset.empty()) SafeSetSpriteAsync(image_, bundle, asset);
}

void FloatyTextPrefab::SetStars(int stars) {
  SafeSetActive(stars_, stars > 0);
  if (stars_ && stars > 0) stars_->SetStars(stars, 1, StarRankWidgetColor::Normal);
}

void FloatyTextPrefab::Begin() {
  age_ = push_ = pushed_ = 0;
  group_ = &Object().GetOrAdd<engine::CanvasGroup>();
  Object().SetActive(true);
  // Needs the final text, so setText has to come before Begin. Letters 100 wide give 112, which
  // leaves 6 units on either side.
  letters_ = {text_->PreferredSize().x + gap, text_->FontSize() * 1.05f};
  Go(0);
}

// The result holds the lower left corner and the size. It counts all of push_, even the part not
// yet done, so that the layout does not depend on how far a text has moved.
engine::Rect FloatyTextPrefab::Goal() const {
  const engine::Vec2 middle =
      Object().Parent()->CanvasRect().Center() + from_ + engine::Vec2{0, rise_ + push_} - letters_ * 0.5f;
  return {middle.x, middle.y, letters_.x, letters_.y};
}

float FloatyTextPrefab::Risen() const {
  const float way = std::min(age_ / life_, 1.0f);
  // Fast at first, then slower: with a rise of 60, half of the life gives 60 * (1 - 0.25) = 45.
  return rise_ * (1 - (1 - way) * (1 - way));
}

bool FloatyTextPrefab::Go(float seconds) {
  // A waiting text does not age. Begin calls Go(0) itself and gets past this branch only because
  // delay_ is no longer positive by then.
  if (delay_ > 0) {
    delay_ -= seconds;
    if (delay_ <= 0) Begin();
    return true;
  }
  age_ += seconds;
  // Works off the push at a fixed speed, so 42 units take 0.07 seconds.
  pushed_ = std::min(push_, pushed_ + pushSpeed * seconds);
  Object().SetPosition(from_ + engine::Vec2{0, Risen() + pushed_});
  const float size = age_ < popTime ? engine::Lerp(pop_, 1, age_ / popTime) : 1;
  Object().SetScale({size, size});
  group_->SetOpacity(std::clamp((life_ - age_) / fadeTime, 0.0f, 1.0f));
  return age_ < life_;
}

void FloatyTextManager::Bind(engine::Binding& bind) {
  for (const auto& [type, name] : floatyTextTypeNames) bind(name, prototypes_[type]);
}

FloatyTextPrefab& FloatyTextManager::Take(FloatyTextType type, engine::SceneObject& container) {
  auto& free = free_[type];
  while (!free.empty()) {
    const engine::Ref<FloatyTextPrefab> text = free.back();
    free.pop_back();
    // Entries can have become null while they lay in the pool.
    if (!text) continue;
    text->Object().SetParent(&container);
    return *text;
  }
  FloatyTextPrefab& text = prototypes_[type].Copy(&container);
  text.type_ = type;
  return text;
}

FloatyTextPrefab& FloatyTextManager::factory(FloatyTextType type, const std::string& text, float delay,
                                             engine::SceneObject& container, float height) {
  const JsonObject& defs = GameData::Current().gameDefs;
  FloatyTextPrefab& made = Take(type, container);
  made.setText(text);
  // A reused text may still show the image and stars of its last use.
  made.setImage({}, {});
  made.SetStars(0);
  made.from_ = {0, height};
  const double now = engine::Driver::Current().Time();
  if (delay <= 0) {
    const auto waiting = std::ranges::count_if(shown_, [](const auto& it) { return it && it->delay_ > 0; });
    // Waiting texts of all containers count. By default, the spacing drops from 0.3 to 0.15 once
    // four are waiting.
    const double spacing = waiting > defs.GetOr("floaty_text_quick_delay_threshold", 3)
                               ? defs.GetOr("floaty_text_quick_delay_time", 0.15f)
                               : defs.GetOr("floaty_text_min_delay_time", 0.3f);
    auto last = std::ranges::find_if(lastSpawn_, [&](const auto& entry) { return entry.first == &container; });
    if (last == lastSpawn_.end()) last = lastSpawn_.insert(last, {&container, now - spacing});
    // Three texts with a negative delay at time 10 and a spacing of 0.3 get the times 10, 10.3 and
    // 10.6. The first need not wait, because a new entry lies one spacing back. A delay of 0
    // starts now and moves the mark for later texts.
    last->second = delay < 0 ? std::max(now, last->second + spacing) : now;
    delay = static_cast<float>(last->second - now);
  }
  // If the target is hidden, the text starts when it becomes visible.
  if (delay <= 0 && !container.ActiveInTree()) delay = 0.001f;
  made.delay_ = delay;
  made.Object().SetActive(false);
  if (delay <= 0) {
    made.Begin();
    MakeRoom(made);
  }
  shown_.emplace_back(&made);
  return made;
}

/// Keeps texts inside the screen. Near the upper edge they start lower, so that several fit.
void FloatyTextManager::KeepInside(FloatyTextPrefab& begun) const {
  constexpr float halfLine = 30, room = 130;
  const engine::Rect goal = begun.Goal(), screen = Object().CanvasRect();
  const float width = goal.width * std::max(begun.pop_, 1.0f), left = goal.Center().x - width / 2;
  // A wider text would give std::clamp a lower bound above the upper one, which it does not allow.
  if (width > screen.width) return;
  // With the upper edge at 1000, a centre at 980 moves to 870, while one at 960 stays.
  const engine::Vec2 way{std::clamp(left, screen.x, screen.Right() - width) - left,
                         goal.Center().y > screen.Top() - halfLine ? screen.Top() - room - goal.Center().y : 0};
  if (way.x == 0 && way.y == 0) return;
  begun.from_ += way;
  begun.Go(0);
}

/// Moves texts apart so that all are readable. Lower ones keep their place, and those above move up.
void FloatyTextManager::MakeRoom(FloatyTextPrefab& begun) {
  KeepInside(begun);
  std::vector<std::pair<engine::Rect, float>> lower;  // with the distance that each has risen
  const engine::Rect goal = begun.Goal();
  for (const auto& text : shown_) {
    if (!text || text.Get() == &begun || text->delay_ > 0) continue;
    const engine::Rect other = text->Goal();
    // Texts over the same container do not lift the new one. PushOthers moves them up if they are
    // in the way.
    if (StandOverEachOther(other, goal) && text->Object().Parent() != begun.Object().Parent())
      lower.emplace_back(other, text->Risen());
  }
  std::ranges::sort(lower, {}, [](const auto& it) { return it.first.y; });
  float lift = 0;
  // Goes from the bottom up, because each lift can bring the next text into range. Adding risen
  // puts the new text above the place where the other is now, if both rise equally far: a top of
  // 110, 50 risen and a goal.y of 100 give a lift of 60.
  for (const auto& [other, risen] : lower)
    if (other.y < goal.y + lift - goal.height / 2) lift = std::max(lift, other.Top() + risen - goal.y);
  begun.push_ = begun.pushed_ = lift;
  if (lift > 0) begun.Go(0);
  PushOthers(begun);
}

void FloatyTextManager::PushOthers(const FloatyTextPrefab& below) {
  const engine::Rect goal = below.Goal();
  for (const auto& text : shown_) {
    if (!text || text.Get() == &below || text->delay_ > 0) continue;
    const engine::Rect other = text->Goal();
    if (!StandOverEachOther(other, goal) || other.y < goal.y - goal.height / 2 || other.y >= goal.Top()) continue;
    // The extra 0.5 puts the text just past goal.Top(), so it no longer matches the test above.
    // With goal.y 100 and a height of 40, a text at 110 is pushed by 30.5 to 140.5.
    text->push_ += goal.Top() - other.y + 0.5f;
    if (text->age_ < popTime) text->pushed_ = text->push_;  // both have just started
    // In its new place the text can cover others, which then move in turn.
    PushOthers(*text);
  }
}

void FloatyTextManager::OnStep() {
  if (shown_.empty()) return;
  const auto step = static_cast<float>(engine::Driver::Current().DeltaTime());
  std::vector<engine::Ref<FloatyTextPrefab>> stay;
  for (const auto& text : shown_) {
    if (!text) continue;
    if (!text->Object().Parent()->ActiveInTree()) {  // texts over hidden objects wait
      stay.push_back(text);
      continue;
    }
    // Remove texts that were pushed beyond the edge after they could be read.
    if (text->push_ > 0 && text->age_ > readTime && text->Goal().Top() > Object().CanvasRect().Top())
      text->age_ = std::max(text->age_, text->life_ - fadeTime);
    // Read before Go, which may end the delay. Room is made only in the step in which a waiting
    // text begins.
    const bool waited = text->delay_ > 0;
    if (text->Go(step)) {
      stay.push_back(text);
      if (waited && text->delay_ <= 0) MakeRoom(*text);
    } else {
      text->Object().SetActive(false);
      free_[text->type_].push_back(text);
    }
  }
  // Replaced only after the loop, because MakeRoom also walks shown_ while the loop runs.
  shown_ = std::move(stay);
  std::erase_if(lastSpawn_, [](const auto& entry) { return !entry.first; });
}

void FloatyTextManager::clear() {
  for (const auto& text : shown_)
    if (text) text->Object().Destroy();
  for (const auto& [type, texts] : free_)
    for (const auto& text : texts)
      if (text) text->Object().Destroy();
  shown_.clear();
  free_.clear();
  lastSpawn_.clear();
}

}  // namespace corvane
