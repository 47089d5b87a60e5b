/*
 * Scrolls a label from its initial position and wraps the offset after one loop. The copy is a
 * child of the label and moves with it, one loop behind, so it reaches the start position just
 * when the offset wraps. OnStarted has to store the initial position before it measures, because a
 * text that stands still is put back there.
 */
#include "ui/texts/TextMarqueeComponent.h"

#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/ui/Text.h"

namespace corvane {

using engine::Vec2;

void TextMarqueeComponent::Bind(engine::Binding& bind) {
  bind.Value("Velocity", Velocity, {-40, 0});
  bind.Value("Padding", Padding, Padding);
  bind.Value("StationaryIfFullyContained", StationaryIfFullyContained, StationaryIfFullyContained);
  bind("textLabel", textLabel);
}

void TextMarqueeComponent::OnStarted() {
  if (!textLabel) return;
  initialPosition_ = textLabel->Object().GetPlace().position;
  CalculateFinalPosition();
}

void TextMarqueeComponent::SetText(const std::string& text) {
  if (textLabel) textLabel->SetText(text);
}

void TextMarqueeComponent::CalculateFinalPosition() {
  measuredText_ = textLabel->GetText();
  measuredFrame_ = Object().Size();
  const Vec2 size = textLabel->PreferredSize();
  fits_ = size.x < measuredFrame_.x && size.y < measuredFrame_.y;
  if (Still()) {
    if (follower_) follower_->Object().Destroy();
    scrolledOffset_ = {};
    return textLabel->Object().SetPosition(initialPosition_);
  }
  const float speed = std::hypot(Velocity.x, Velocity.y);
  const Vec2 way = speed > 0 ? Velocity * (1 / speed) : Vec2{};
  // For a velocity of (-40, 0), a text 300 wide and a padding of 1, the loop is (-301, 0). The
  // copy then sits 301 to the right, and a round takes about 7.5 s.
  loop_ = way * (size + Vec2{1, 1} * static_cast<float>(Padding));
  if (!follower_) {
    engine::SceneObject& label = textLabel->Object();
    engine::SceneObject& copy = engine::SceneObject::Create(label.Name() + "-TextMarqueeExtender", &label);
    copy.SetPlace(engine::Place::Stretched());
    follower_ = &textLabel->CopyTo(copy);
  }
  follower_->SetText(measuredText_);
  follower_->Object().SetPosition(loop_ * -1);
}

void TextMarqueeComponent::OnLateStep() {
  if (!textLabel) return;
  // Comparing the text itself also catches changes that did not come through SetText.
  if (textLabel->GetText() != measuredText_ || Object().Size() != measuredFrame_) CalculateFinalPosition();
  if (Still()) return;
  const Vec2 moved = scrolledOffset_ + Velocity * static_cast<float>(engine::Driver::Current().DeltaTime());
  // std::fmod keeps the sign and the overshoot: -310 in a loop of -301 gives -9. An axis without a
  // loop is skipped, because a divisor of 0 would give NaN.
  if (loop_.x != 0) scrolledOffset_.x = std::fmod(moved.x, loop_.x);
  if (loop_.y != 0) scrolledOffset_.y = std::fmod(moved.y, loop_.y);
  textLabel->Object().SetPosition(initialPosition_ + scrolledOffset_);
}

}  // namespace corvane
