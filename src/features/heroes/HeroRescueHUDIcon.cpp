#include "features/heroes/HeroRescueHUDIcon.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/heroes/HeroRescueData.h"
#include "features/heroes/HeroRescueDialogController.h"
#include "features/hud/HudRows.h"
#include "gamedata/FromGameData.h"
#include "gamedata/events.h"
#include "ui/TextLabelExtensions.h"

namespace corvane {

void HeroRescueHUDIcon::Register() {
  engine::Templates::Component<HeroRescueHUDIcon>("HeroRescueHUDIcon");
  HudRows::Add({.order = 10, .unlockedBy = "main_hud_hero_rescue_unlock", .icon = "HeroRescueHUDIcon", .keys = [] {
                  std::vector<std::string> ids;
                  for (const HeroRescueData* rescue : FromGameData<HeroRescueDataManager>()->ActiveHeroRescues())
                    ids.push_back(rescue->id);
                  return ids;
                }});
}

void HeroRescueHUDIcon::Bind(engine::Binding& bind) {
  bind("icon", icon_, engine::Need::Optional);
  bind("caption", label_, engine::Need::Optional);
}

void HeroRescueHUDIcon::Init(const std::string& heroRescueID) {
  const HeroRescueData& rescue = FromGameData<HeroRescueDataManager>()->data(heroRescueID);
  SafeSetSpriteAsync(icon_, "shared", rescue.icon);
  const auto showLabel = [this, key = rescue.label](const auto&...) { NullSafeSetTextFromLoc(label_, key); };
  showLabel();
  Listen<LocaleChanged>(showLabel);
  Object().GetOrAdd<engine::Button>().onClick.Add(
      [heroRescueID] { HeroRescueDialogController::PushHeroRescueDialog(heroRescueID); });
}

}  // namespace corvane
