#include <cstdio>
#include <filesystem>
#include <optional>
#include <string_view>

#include "app/FirstScreen.h"
#include "app/RealmProcess.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/drawing/Display.h"
#include "engine/scene/Scene.h"
#include "foundation/Errors.h"

namespace {

constexpr const char* usage =
    R"(corvane [--tour] [--size 1280x720] [--launch ADDRESS]

  --tour    visits the screens without a window and saves their pictures in pictures/
  --size    of the window or the pictures
  --launch  the launch service to ask; without one a realm is started beside the client
)";

struct Options {
  bool tour = false;
  engine::Vec2 size{1280, 720};
  std::string launch;
};

Options Read(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = arguments[i];
    const char* value = i + 1 < count ? arguments[i + 1] : "";
    if (name == "--tour")
      options.tour = true;
    else if (name == "--size" && std::sscanf(value, "%fx%f", &options.size.x, &options.size.y) == 2)
      ++i;
    else if (name == "--launch" && *value)
      options.launch = value, ++i;
    else
      throw corvane::Error(usage);
  }
  return options;
}

void Tour(engine::Driver& driver, corvane::FirstScreen& screen) {
  std::filesystem::create_directories("pictures");
  const auto picture = [&](const char* name) {
    driver.RunFor(0.5);
    for (const engine::Vec2 size : {engine::Vec2{1280, 720}, engine::Vec2{2340, 1080}}) {
      driver.GetDisplay().SetSize(size);
      driver.RunFor(0.1);
      char file[200];
      std::snprintf(file, sizeof file, "pictures/%s-%d.png", name, static_cast<int>(size.x));
      driver.GetDisplay().SavePicture(file);
      std::puts(file);
    }
  };
  driver.RunFor(3);
  picture("1-texts");
  screen.ShowPage(1);
  picture("2-list");
  screen.ShowPage(2);
  picture("3-motion");
  screen.ShowDialog(true);
  picture("4-dialog");
}

void Play(const Options& options) {
  std::optional<corvane::RealmProcess> realm;
  if (options.launch.empty()) realm.emplace();
  corvane::FirstScreen::launchRoot = realm ? realm->LaunchRoot() : options.launch;

  engine::Driver driver({.offScreen = options.tour, .size = options.size});
  engine::Templates::Register<corvane::FirstScreen>("FirstScreen");
  engine::SceneObject& screen = engine::Templates::Build("FirstScreen", nullptr);
  screen.SetActive(true);
  if (options.tour)
    Tour(driver, *screen.Get<corvane::FirstScreen>());
  else
    driver.Run();
}

}  // namespace

int main(int count, char** arguments) {
  try {
    Play(Read(count, arguments));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
