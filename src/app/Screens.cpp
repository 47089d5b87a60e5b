#include "app/Screens.h"

#include "app/Features.h"
#include "app/LoginScreenController.h"
#include "app/LoginSlideshow.h"
#include "app/NetworkNotice.h"
#include "app/RateGameDialogController.h"
#include "app/TermsOfServiceDialog.h"
#include "engine/Templates.h"
#include "net/CommsManager.h"
#include "services/KestoGPGSignInButton.h"
#include "services/ShareButton.h"
#include "ui/SoundManager.h"
#include "ui/StandardScreens.h"
#include "ui/StyleSheet.h"
#include "ui/StyleSheetHeroes.h"
#include "ui/Widgets.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

using engine::SceneObject;
using engine::Templates;

Screens::Screens(const std::string& firstScreenKey) {
  RegisterWidgets();
  RegisterStandardScreens();
  RegisterFeatures();
  Templates::Register<StyleSheet>("StyleSheet");
  Templates::Register<StyleSheetHeroes>("StyleSheetHeroes");
  Templates::Register<LoginScreenController>("LoginScreen");
  Templates::Register<TermsOfServiceDialog>("TermsOfService");
  Templates::Register<RateGameDialogController>("RateGameDialog");
  Templates::Components<KestoGPGSignInButton, ShareButton, LoginSlideshow, LoginLoadingScreen, NetworkNotice>();

  SceneObject& director = Templates::Build("ScreenDirector", nullptr);
  director.Get<ScreenDirector>()->initialScreenKey = firstScreenKey;
  director.SetActive(true);
  for (const char* key : {"NetworkNotice", "DebugConsole"}) {
    SceneObject& overlay = Templates::Build(key, nullptr);
    overlay.Survive();
    overlay.SetActive(true);
  }
  SceneObject& sound = SceneObject::Create("SoundManager");
  sound.Survive();
  sound.Add<SoundManager>();
  CommsManager::Instance().SetShield(
      [](TapShieldType type, const QxServerRequest&) { return ScreenDirector::Director().RequestWaitingShield(type); });
}

std::vector<std::string> Screens::Keys() {
  std::vector<std::string> keys = Templates::Keys();
  std::erase_if(keys, [](const std::string& key) {
    SceneObject& copy = Templates::Build(key, nullptr);
    const bool isScreen = copy.Get<ScreenController>();
    copy.Destroy();
    return !isScreen;
  });
  return keys;
}

}  // namespace corvane
