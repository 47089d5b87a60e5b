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
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/Examples.h"
#include "ui/screens/SystemDialogController.h"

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
  Templates::Components<KestoGPGSignInButton, LinkOpener, ShareButton, LoginSlideshow, LoginLoadingScreen,
                        NetworkNotice>();

  SceneObject& director = Templates::Build("ScreenDirector", nullptr);
  director.Get<ScreenDirector>()->initialScreenKey = firstScreenKey;
  director.SetActive(true);
  SceneObject& notice = Templates::Build("NetworkNotice", nullptr);
  notice.Survive();
  notice.SetActive(true);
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

void Screens::Open(const std::string& screenKey) {
  auto& director = CorvaneScreenDirector::Director();
  director.LoadScreen(screenKey, [&](ScreenController& screen) {
    if (auto* system = dynamic_cast<SystemDialogController*>(&screen))
      director.PushSystemDialog(*system);
    else if (auto* dialog = dynamic_cast<ScreenDialogController*>(&screen))
      director.PushDialog(*dialog);
    else
      director.PushScreen(screen);
    Examples::Show(screen);
  });
}

}  // namespace corvane
