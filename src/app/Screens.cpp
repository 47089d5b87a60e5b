#include "app/Screens.h"

#include "app/Examples.h"
#include "app/HeroDialog.h"
#include "app/HeroesScreen.h"
#include "app/LoginScreenController.h"
#include "app/LoginSlideshow.h"
#include "app/NetworkNotice.h"
#include "app/RateGameDialogController.h"
#include "app/TermsOfServiceDialog.h"
#include "battleview/RegisterBattleView.h"
#include "engine/Templates.h"
#include "features/events/EventActions.h"
#include "features/heroes/HeroRescueDialogController.h"
#include "features/heroes/HeroRescueHUDIcon.h"
#include "features/heroes/HeroViewer.h"
#include "features/hud/HudRows.h"
#include "features/inventory/BuyInventoryCapacityDialogPresenter.h"
#include "features/launch/LaunchScreens.h"
#include "features/notifications/NotificationsManager.h"
#include "features/profile/ProfileScreenDialogController.h"
#include "features/quests/OnObjectEnabledQuestCondition.h"
#include "features/raids/OOAScreen.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/rewards/LevelUpDialogs.h"
#include "features/rewards/RewardItemVis.h"
#include "features/teams/CreateTeamDialogController.h"
#include "features/teams/TeamSaveConfirmDialogController.h"
#include "features/worldmap/RegisterWorldMap.h"
#include "features/worldmap/heroevents/HeroEventRegionsView.h"
#include "features/worldmap/rifts/ExploreRegionController.h"
#include "features/worldmap/temples/TempleRegionsView.h"
#include "net/CommsManager.h"
#include "ui/CorvaneScreenDirector.h"
#include "ui/SoundManager.h"
#include "ui/StandardScreens.h"
#include "ui/StyleSheet.h"
#include "ui/StyleSheetHeroes.h"
#include "ui/SystemDialogController.h"
#include "ui/Widgets.h"

namespace corvane {

using engine::SceneObject;
using engine::Templates;

Screens::Screens(const std::string& firstScreenKey) {
  RegisterWidgets();
  RegisterStandardScreens();
  RegisterHud();
  RegisterEvents();
  RegisterProfile();
  RegisterInventory();
  ShowGuildNotifications();
  RegisterLevelUpDialogs();
  HeroRescueHUDIcon::Register();
  RegisterLaunch();
  RegisterBattleView();
  RegisterWorldMap();
  RegisterRifts();
  Templates::Register<StyleSheet>("StyleSheet");
  Templates::Register<StyleSheetHeroes>("StyleSheetHeroes");
  Templates::Register<LoginScreenController>("LoginScreen");
  Templates::Register<TermsOfServiceDialog>("TermsOfService");
  Templates::Register<RateGameDialogController>("RateGameDialog");
  Templates::Component<LoginSlideshow>("LoginSlideshow");
  Templates::Component<LoginLoadingScreen>("LoginLoadingScreen");
  Templates::Component<NetworkNotice>("NetworkNotice");
  Templates::Component<OnObjectEnabledQuestCondition>("OnObjectEnabledQuestCondition");
  Templates::Component<HeroViewer>("HeroViewer");
  Templates::Register<HeroesScreen>("HeroesScreen");
  Templates::Register<HeroDialog>("CharacterSummaryDialog");
  Templates::Register<HeroRescueDialogController>("HeroRescue");
  Templates::Register<OOAScreen>("OutOfAirships");
  Templates::Register<ItemRewardDialog>("ItemRewardDialog");
  Templates::Register<RewardInfoPopUpDialogController>("RewardInfo");
  RegisterTemples();
  RegisterHeroEvents();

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
    ShowExample(screen);
  });
}

}  // namespace corvane
