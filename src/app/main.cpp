#include <malloc.h>

#include <cstdio>
#include <filesystem>
#include <optional>
#include <string_view>

#include "app/RealmProcess.h"
#include "app/Screens.h"
#include "app/Tour.h"
#include "engine/Driver.h"
#include "engine/Templates.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "foundation/Errors.h"
#include "session/BuildConfig.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDirector.h"

namespace {

namespace fs = std::filesystem;

constexpr const char* usage =
    R"(corvane [OPTION]...

  --tour    plays the beginning of the game without a window and saves pictures of it in pictures/
  --screen  logs in and then shows the screen, dialog or widget of that key
  --lesson  logs in and plays a tutorial's script; a tour does what it asks for
  --screens lists the keys of all screens and dialogs
  --size    of the window or the pictures
  --launch  the launch service to ask; without one a realm is started beside the client
  --player  with that realm, a JSON table of what a new player begins with
  --data    where the game keeps what it downloads and remembers; without one a tour begins with nothing
  --set     one of the settings that src/session/BuildConfig.cpp names
)";

struct Options {
  bool tour = false;
  bool listScreens = false;
  engine::Vec2 size{1280, 720};
  std::string launch;
  std::string player;
  std::string data;
  std::string screen;
  std::string lesson;
  std::vector<std::string> settings;
};

Options Read(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = arguments[i];
    const char* value = i + 1 < count ? arguments[i + 1] : "";
    if (name == "--tour")
      options.tour = true;
    else if (name == "--screens")
      options.listScreens = true;
    else if (name == "--size" && std::sscanf(value, "%fx%f", &options.size.x, &options.size.y) == 2)
      ++i;
    else if (name == "--launch" && *value)
      options.launch = value, ++i;
    else if (name == "--player" && *value)
      options.player = value, ++i;
    else if (name == "--data" && *value)
      options.data = value, ++i;
    else if (name == "--screen" && *value)
      options.screen = value, ++i;
    else if (name == "--lesson" && *value)
      options.lesson = value, ++i;
    else if (name == "--set" && *value)
      options.settings.emplace_back(value), ++i;
    else
      throw corvane::Error(usage);
  }
  return options;
}

/// This screen works without an account and a server.
constexpr const char* battleTest = "CombatTest";

void ShowBattle(const Options& options) {
  if (!options.tour) return;
  constexpr double moments[] = {6, 4, 4, 8};
  for (int i = 0; const double seconds : moments) {
    engine::Driver::Current().RunFor(seconds);
    corvane::SavePictures(options.screen + std::to_string(++i));
  }
}

void ShowScreen(const Options& options) {
  if (options.screen == battleTest) return ShowBattle(options);
  corvane::AwaitLogin();
  const auto screens = corvane::Screens::Keys();
  if (std::ranges::find(screens, options.screen) != screens.end()) {
    corvane::Examples::Open(options.screen);
  } else {
    corvane::ScreenDirector::Director().Object().SetActive(false);
    engine::SceneObject& canvas = engine::SceneObject::Create("canvas");
    canvas.Add<engine::Canvas>();
    engine::Templates::Build(options.screen, &canvas).SetActive(true);
  }
  if (!options.tour) return;
  engine::Driver::Current().RunFor(3);  // until its pictures are loaded
  corvane::SavePictures(options.screen);
}

void Play(const Options& options) {
  const bool game = !options.listScreens;
  std::optional<corvane::RealmProcess> realm;
  const bool needsRealm = game && options.screen != battleTest;
  const bool plays = game && !options.tour && options.screen.empty();
  const bool remembers = plays && options.data.empty();
  if (needsRealm && options.launch.empty()) {
    std::vector<std::string> itsOptions;
    if (!options.player.empty())
      itsOptions = {"--player", options.player};
    else if (plays && options.lesson.empty())
      itsOptions = {"--world", (remembers ? engine::Files::DataFolder() : fs::path(options.data)) / "realm.json"};
    realm.emplace(itsOptions);
  }

  engine::Driver driver({.offScreen = options.tour || options.listScreens,
                         .size = options.size,
                         .dataFolder = remembers ? engine::Files::DataFolder().string() : options.data});
  corvane::BuildConfig::Set("PLATFORM_CANVAS_URL", options.launch);
  if (realm) {
    for (const std::string& setting : realm->Settings()) corvane::BuildConfig::Set(setting);
    engine::Device::SetConnection(engine::Reachability::LocalNetwork);  // the realm is on this machine
  }
  if (!options.screen.empty() || !options.lesson.empty()) corvane::BuildConfig::DisableTutorial();
  for (const std::string& setting : options.settings) corvane::BuildConfig::Set(setting);
  const corvane::Screens screens(needsRealm ? "LoginScreen" : game ? battleTest : "StyleSheet");
  if (options.listScreens) {
    for (const std::string& key : corvane::Screens::Keys()) std::puts(key.c_str());
    return;
  }
  if (!options.screen.empty())
    ShowScreen(options);
  else if (!options.lesson.empty() && options.tour)
    corvane::TakeLesson(options.lesson);
  else if (!options.lesson.empty())
    corvane::AwaitLogin(), corvane::PlayLesson(options.lesson);
  else if (options.tour)
    corvane::Tour();
  if (!options.tour) driver.Run();
}

}  // namespace

int main(int count, char** arguments) {
  // Otherwise each thread would keep freed memory for itself, which adds up with each login and picture.
  mallopt(M_ARENA_MAX, 2);
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  try {
    Play(Read(count, arguments));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
