#include "app/Tour.h"

#include <cstdio>
#include <filesystem>

#include "engine/Driver.h"
#include "engine/drawing/Display.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Touch.h"
#include "features/worldmap/board/WorldMapBoard.h"
#include "foundation/Errors.h"
#include "foundation/LocalizationService.h"
#include "gamedata/events.h"
#include "net/CommsManager.h"
#include "session/Dialogs.h"
#include "session/Session.h"
#include "ui/KeptBoard.h"
#include "ui/ScreenDialogController.h"
#include "ui/ScreenDirector.h"

namespace corvane {
namespace {

engine::SceneObject& Front() {
  ScreenDirector& director = ScreenDirector::Director();
  return director.CurrentDialog() ? director.CurrentDialog()->Object() : director.CurrentScreen()->Object();
}

void Tap(const char* name) {
  engine::SceneObject* part = Front().Find(name);
  if (!part || !engine::Touch::ClickOn(*part)) throw Error("The tour finds no way to tap '" + std::string(name) + "'");
}

/// One of the islands.
void TapOnMap(const char* name) {
  engine::SceneObject* place = WorldMapBoard::Kept().Get() ? WorldMapBoard::Kept().Get()->Find(name) : nullptr;
  if (!place || !engine::Touch::ClickOn(*place->Find("riftOn")))
    throw Error("The tour finds no way to '" + std::string(name) + "' on the map");
}

}  // namespace

void AwaitLogin() {
  const auto done = [] {
    return Session::Current().LoggedIn() && !ScreenDirector::Director().IsScreenActive("LoginScreen");
  };
  for (int i = 0; i < 600 && !done(); ++i) engine::Driver::Current().RunFor(0.1);
  if (!done()) throw Error("The player is not logged in after a minute");
}

void SavePictures(const std::string& name) {
  engine::Driver& driver = engine::Driver::Current();
  std::filesystem::create_directories("pictures");
  for (const engine::Vec2 size : {engine::Vec2{1280, 720}, engine::Vec2{2340, 1080}}) {
    driver.GetDisplay().SetSize(size);
    driver.Step();
    const std::string file = "pictures/" + name + "-" + std::to_string(static_cast<int>(size.x)) + ".png";
    driver.GetDisplay().SavePicture(file);
    std::puts(file.c_str());
  }
}

void Tour() {
  engine::Driver& driver = engine::Driver::Current();
  const auto* bar = Front().Find("OverallLoadingBarSlider")->Get<engine::Slider>();
  for (int i = 0; i < 600 && bar->Value() < 0.4f; ++i) driver.RunFor(driver.StepSeconds);
  SavePictures("1-start");

  AwaitLogin();
  driver.RunFor(2);
  SavePictures("2-map");
  TapOnMap("story_1");
  driver.RunFor(1);
  SavePictures("3-story");
  Tap("closeStory");
  driver.RunFor(1);
  Tap("HudHeroes");
  driver.RunFor(1);
  Tap("HeroCard-0");
  driver.RunFor(1);
  SavePictures("4-hero");

  Services::Get<LocalizationService>().RequestSetLocale("de");
  EventManager::Fire(LocaleChanged());
  Tap("close");
  driver.RunFor(1);
  Tap("HeroCard-0");
  driver.RunFor(1);
  SavePictures("5-hero-in-german");
  Tap("close");
  driver.RunFor(1);

  CommsManager::Instance().Disconnect(true);
  driver.Step();
  SavePictures("6-connection-lost");
  for (int i = 0; i < 600 && !Session::Current().LoggedIn(); ++i) driver.RunFor(0.1);
  Dialogs::Current().PresentBasicConnectionErrorDialog("");
  driver.RunFor(1);
  SavePictures("7-connection-error");
  Tap("ConfirmButton");
  AwaitLogin();
}

}  // namespace corvane
