#include "app/LoginSlideshow.h"

#include "engine/Binding.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "gamedata/BuiltInTable.h"

namespace corvane {

void LoginLoadingScreen::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("Next", Next_, Optional);
  bind("Previous", Previous_, Optional);
  bind("Bounds", Bounds_, Optional);
}

void LoginLoadingScreen::SetupButtons(std::function<void()> onNextPressed, std::function<void()> onPrevPressed) {
  if (Next_) Next_->onClick.Add(std::move(onNextPressed));
  if (Previous_) Previous_->onClick.Add(std::move(onPrevPressed));
}

void LoginLoadingScreen::ShowButtons(bool show) {
  for (const auto& button : {Next_, Previous_})
    if (button) button->Object().SetActive(show);
}

float LoginLoadingScreen::GetWidth() const { return Bounds_ ? Bounds_->Size().x : 1; }

void LoginSlideshow::Bind(engine::Binding& bind) {
  bind.Value("SlideSpeedInPixelsPerFrame", SlideSpeedInPixelsPerFrame_, SlideSpeedInPixelsPerFrame_);
}

void LoginSlideshow::Show(bool isFirstLaunch) {
  if (!pages_.empty()) return;
  const char* mine = isFirstLaunch ? "showForNewPlayer" : "showForReturningPlayer";
  for (const Row row : ReadBuiltInTable("login_loading_screens/screens_data"))
    if (row.GetOr("isActive", false) && row.GetOr(mine, false))
      pages_.push_back({row.GetOr("prefab", ""), row.GetOr("showDurationInSecs", 10)});
  if (!pages_.empty()) Refresh();
}

int LoginSlideshow::IndexAt(int distance) const {
  const int count = static_cast<int>(pages_.size());
  return (index_ + distance + count) % count;
}

engine::Ref<LoginLoadingScreen> LoginSlideshow::Make(int distance) {
  const Page& page = pages_[static_cast<std::size_t>(IndexAt(distance))];
  engine::SceneObject& object = engine::Templates::Build(page.view, &Object());
  object.SetActive(true);
  LoginLoadingScreen& view = object.GetOrAdd<LoginLoadingScreen>();
  view.SetupButtons([this] { Turn(1); }, [this] { Turn(-1); });
  return &view;
}

/// Places the current page in the centre, with the previous and next ones beside it.
void LoginSlideshow::Refresh() {
  for (const auto& old : {previous_, current_, next_})
    if (old) old->Object().Destroy();
  Object().SetPosition({0, Object().GetPlace().position.y});
  current_ = Make(0), next_ = Make(1), previous_ = Make(-1);
  const auto beside = [this](const LoginLoadingScreen& page) { return (current_->GetWidth() + page.GetWidth()) / 2; };
  previous_->Object().SetPosition({-beside(*previous_), 0});
  next_->Object().SetPosition({beside(*next_), 0});
  Run(TurnLater(pages_[static_cast<std::size_t>(index_)].seconds));
}

engine::Routine LoginSlideshow::TurnLater(double seconds) {
  co_await engine::Seconds(seconds);
  Turn(1);
}

void LoginSlideshow::Turn(int distance) {
  StopRoutines();
  Run(Slide(distance));
}

engine::Routine LoginSlideshow::Slide(int distance) {
  for (const auto& page : {previous_, current_, next_}) page->ShowButtons(false);
  const float way = -(distance > 0 ? next_ : previous_)->Object().GetPlace().position.x;
  const engine::Vec2 start = Object().GetPlace().position;
  for (float done = 0; done < std::abs(way);) {
    done = std::min(done + SlideSpeedInPixelsPerFrame_, std::abs(way));
    Object().SetPosition({std::copysign(done, way), start.y});
    co_await engine::EndOfFrame();
  }
  index_ = IndexAt(distance);
  Refresh();
}

}  // namespace corvane
