/*
 * Shows recent progress lines and a replaceable last line in a single text. Both setters rebuild
 * it through Show, which also restarts the time until OnStep fades it.
 */
#include "debug/DOXText.h"

#include <algorithm>
#include <cstdio>

#include "engine/ui/Text.h"
#include "foundation/Clock.h"

namespace corvane {

void DOXText::Bind(engine::Binding& bind) { bind("text", text_); }

void DOXText::OnCreated() { start_ = Clock::Seconds(); }

void DOXText::AddText(std::string_view text, bool timestamp, std::string_view color) {
  constexpr std::size_t mostLines = 20;
  char stamp[32] = "";
  if (timestamp) std::snprintf(stamp, sizeof stamp, "%10.3f  ", Clock::Seconds() - start_);
  previously_.push_back(std::string(stamp).append("<color=").append(color).append(">").append(text).append("</color>"));
  // The 21st line pushes out the oldest.
  if (previously_.size() > mostLines) previously_.pop_front();
  Show();
}

void DOXText::SetLastText(std::string text) {
  lastText_ = std::move(text);
  Show();
}

void DOXText::Show() {
  std::string all = "<mark=#00000040>";
  for (const std::string& line : previously_) all += line + '\n';
  text_->SetText(all + lastText_);
  shownAt_ = Clock::Seconds();
}

void DOXText::OnStep() {
  constexpr double stays = 30;  // seconds; lines fade during the last one
  // Stays at 1 until 29 seconds have passed. After 29.25 seconds it is 0.75, which gives an alpha
  // of 191, and from 30 seconds on it is 0.
  const double left = std::clamp(shownAt_ + stays - Clock::Seconds(), 0.0, 1.0);
  engine::Color color = text_->GetColor();
  color.a = static_cast<std::uint8_t>(255 * left);
  if (color != text_->GetColor()) text_->SetColor(color);
}

}  // namespace corvane
