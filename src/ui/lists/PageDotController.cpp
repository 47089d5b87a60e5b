/*
 * Shows a page number as a row of dots by copying a prototype dot for each page. SetPage builds
 * the row again only when the number of pages changes, then switches on the dot whose index, from
 * 0, equals the page.
 */
#include "ui/lists/PageDotController.h"

#include "engine/Binding.h"

namespace corvane {

void PageDotController::Bind(engine::Binding& bind) { bind("pageDot", pageDot_); }

void PageDotController::OnCreated() {
  // Existing entries mean that Init ran first, and its dots must stay.
  if (dots_.empty()) Object().DestroyChildren();  // the dots in the template are only examples
}

void PageDotController::Init(int max) {
  Object().DestroyChildren();
  dots_.clear();
  for (int i = 0; i < max; ++i) {
    PageDot& dot = pageDot_.Copy(&Object());
    dot.Set(false);
    dot.Object().SetActive(true);
    dots_.emplace_back(&dot);
  }
}

void PageDotController::SetPage(int n, int max) {
  if (max >= 0 && max != static_cast<int>(dots_.size())) Init(max);
  for (int i = 0; const auto& dot : dots_) dot->Set(i++ == n);
}

void PageDot::Bind(engine::Binding& bind) { bind("dot", dot_); }

void PageDot::Set(bool state) { dot_->SetActive(state); }

}  // namespace corvane
