/*
 * Films the object as a GIF and opens the phone's sharing. `Share` leads through the steps: it
 * hides the button, lets `Record` collect photographs over several frames, has `WriteFilm` encode
 * them in the background, and finally restores the button and shares the file.
 */
#include "services/ShareButton.h"

#include <algorithm>

#include "engine/Background.h"
#include "engine/Binding.h"
#include "engine/device/Device.h"
#include "engine/device/Sharing.h"
#include "engine/drawing/Display.h"
#include "engine/drawing/Gif.h"
#include "engine/files/Files.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "features/heroes/HeroViewer.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "foundation/Numbers.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"

namespace corvane {
namespace {

constexpr double filmSeconds = 2, secondsAFrame = 0.1;

// Scales each photograph to the same square, since their sizes follow the screen and could differ.
// Runs on the background thread and uses nothing but its arguments.
std::filesystem::path WriteFilm(const std::filesystem::path& file, const std::vector<engine::Pixels>& photographs,
                                int size) {
  std::vector<engine::Pixels> frames;
  for (const engine::Pixels& photograph : photographs) frames.push_back(engine::Scaled(photograph, size, size));
  const std::vector<std::uint8_t> gif = engine::WriteGif(frames, secondsAFrame);
  engine::Files::Write(file, {reinterpret_cast<const char*>(gif.data()), gif.size()});
  return file;
}

}  // namespace

void ShareButton::Bind(engine::Binding& bind) {
  bind("shareButton", button);
  bind("sharingSpinner", waitingSpinner);
  bind.Value("sharingTextLocalizationID", sharingTextLocalizationID, "");
  bind.Action("OnShare", [this] { Run(Share()); });
}

engine::Routine ShareButton::Share() {
  button->Object().SetActive(false);  // otherwise it would be in the picture and could be tapped again
  std::vector<engine::Pixels> recorded = co_await Record();
  // Shared, because the function is copied to another thread.
  const auto photographs = std::make_shared<const std::vector<engine::Pixels>>(std::move(recorded));
  waitingSpinner->SetActive(true);
  const int wanted = Session::Current().HasLocalPlayer() ? Session::Current().LaunchData().GIFResolution : 480;
  // Keeps the value from the launch data within bounds: 4000 would become 1024.
  const int size = std::clamp(wanted, 16, 1024);
  // Captures no `this`, so the other thread does not touch the component.
  const auto write = [file = engine::Files::DataFolder() / "shareGIF.gif", photographs, size] {
    return WriteFilm(file, *photographs, size);
  };
  std::filesystem::path film;
  try {
    film = co_await engine::InBackground(write);
  } catch (const std::exception& error) {
    // After a failure `film` stays empty. The routine goes on, so that the spinner disappears and
    // the button returns, but nothing is shared.
    Logger::Exception(error, "Cannot save the film of a hero");
  }
  waitingSpinner->SetActive(false);
  button->Object().SetActive(true);
  if (!film.empty()) engine::ShareFile(film, Localized(sharingTextLocalizationID));
}

engine::RoutineOf<std::vector<engine::Pixels>> ShareButton::Record() {
  if (auto* viewer = Object().Get<HeroViewer>()) viewer->PlayCelebrate();
  std::vector<engine::Pixels> photographs;
  // Counts planned time and not measured time, so slow frames make the recording longer but do not
  // change the number of photographs.
  for (double time = 0; time < filmSeconds; time += secondsAFrame) {
    // Waiting comes first, which gives the hidden button time to vanish from the screen and the
    // celebration time to begin.
    co_await engine::RealSeconds(secondsAFrame);
    photographs.push_back(Photograph());
  }
  co_return photographs;
}

// Cuts the largest centred square out of the object's area. An area of 300 by 500 units at 2
// pixels per unit gives a side of 600 pixels.
engine::Pixels ShareButton::Photograph() const {
  const engine::Canvas& canvas = *engine::Canvas::Of(Object());
  const engine::Rect area = Object().CanvasRect();
  const engine::Pixels picture = engine::Driver::Current().GetDisplay().Picture();
  const engine::Vec2 center = canvas.ToPixels(area.Center());
  const float side = std::min(area.width, area.height) * canvas.PixelsPerUnit();
  // The size is limited to the picture first, so the upper bounds for `left` and `top` below
  // cannot be negative.
  const int size = std::clamp(TruncateToInt32(side), 1, std::min(picture.width, picture.height));
  const int left = std::clamp(TruncateToInt32(center.x - side / 2), 0, picture.width - size);
  // Canvas heights count from the bottom, rows of the picture from the top. With a height of 1000,
  // a centre at 700 and a side of 400, the square starts at row 100.
  const int top =
      std::clamp(TruncateToInt32(static_cast<float>(picture.height) - center.y - side / 2), 0, picture.height - size);
  engine::Pixels photograph{size, size, {}};
  for (int row = top; row < top + size; ++row) {
    // A pixel has 4 bytes, and rows are as long as the whole picture is wide, so each row of the
    // square is copied separately.
    const auto begin = picture.data.begin() + (std::ptrdiff_t(row) * picture.width + left) * 4;
    photograph.data.insert(photograph.data.end(), begin, begin + std::ptrdiff_t(size) * 4);
  }
  return photograph;
}

}  // namespace corvane
