/*
 * Turns an icon by unscaled time and, in the larger class, shows how long the wait has lasted and
 * how far a download has come. Each step adds to timeEnabled_, from which ShowPatience derives its
 * display, while ShowDownload asks for the progress anew. OnCreated has to read the background's
 * colour before the first step, because ShowPatience then paints over it.
 */
#include "ui/screens/WaitingSpinner.h"

#include "assets/AssetBundleManager.h"
#include "engine/Driver.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using engine::Need;

void BasicWaitingSpinner::Bind(engine::Binding& bind) {
  bind("waitingSpinner", waitingSpinner_, Need::Optional);
  bind.Value("speed", speed_, 10.0f);
}

void BasicWaitingSpinner::OnStep() {
  if (!waitingSpinner_) return;
  engine::Place place = waitingSpinner_->Object().GetPlace();
  // With speed_ at 10 this is 600 degrees per second at any frame rate, or 10 degrees in a step of
  // 1/60 second.
  const float turn = speed_ * 60 * static_cast<float>(engine::Driver::Current().UnscaledDeltaTime());
  place.rotation = std::fmod(place.rotation - turn, 360.0f);
  waitingSpinner_->Object().SetPlace(place);
}

void WaitingSpinner::Bind(engine::Binding& bind) {
  BasicWaitingSpinner::Bind(bind);
  bind("ConnectionErrorText", ConnectionErrorText, Need::Optional);
  bind("background", background, Need::Optional);
  bind("DownloadingSlider", DownloadingSlider, Need::Optional);
  bind("DownloadingStatusText", DownloadingStatusText, Need::Optional);
  bind.Value("defaultColor", defaultColor, {48, 245, 245});
  bind.Value("backgroundDarknessFactor", backgroundDarknessFactor, 2.0f);
}

void WaitingSpinner::OnCreated() {
  if (background) defaultBackgroundColor_ = background->GetColor();
}

void WaitingSpinner::OnEnabled() {
  timeEnabled_ = 0;
  OnStep();
}

void WaitingSpinner::OnStep() {
  BasicWaitingSpinner::OnStep();
  timeEnabled_ += static_cast<float>(engine::Driver::Current().UnscaledDeltaTime());
  ShowPatience();
  ShowDownload();
}

void WaitingSpinner::ShowPatience() {
  const bool inGame = ScreenDirector::ScreenDirectorIsInitialized();
  const float tenth = std::min(1.0f, timeEnabled_ / 10);
  if (waitingSpinner_) {
    // After 5 s tenth is 0.5 and green is 127. From 10 s on the icon is pure red. The default
    // colour stays for the first 3 s.
    const auto green = static_cast<std::uint8_t>(255 * (1 - tenth));
    waitingSpinner_->SetColor(inGame && tenth > 0.3f ? engine::Color{255, green, 0} : defaultColor);
  }
  if (ConnectionErrorText) ConnectionErrorText->SetActive(inGame && timeEnabled_ >= 5);
  if (!background) return;
  engine::Color shade = defaultBackgroundColor_;
  // With a factor of 2, alpha is 63 after 5 s and stays at 127 from 10 s on.
  if (inGame) shade.a = static_cast<std::uint8_t>(255 * std::min(1.0f, tenth / backgroundDarknessFactor));
  background->SetColor(shade);
}

void WaitingSpinner::ShowDownload() {
  const auto* bundles = Services::Find<AssetBundleManager>();
  const bool known = bundles && bundles->AllAssetBundlesCached() && ScreenDirector::ScreenDirectorIsInitialized();
  // Director() is reached only once it is initialised. Unknown progress counts as 0, which hides
  // slider and status text.
  const float progress = known ? ScreenDirector::Director().ScreenDownloadingProgress() : 0;
  const bool underWay = progress > 0 && progress < 1;
  if (DownloadingSlider) {
    DownloadingSlider->Object().SetActive(underWay);
    DownloadingSlider->SetValue(progress);
  }
  if (DownloadingStatusText) DownloadingStatusText->SetActive(underWay);
}

}  // namespace corvane
