#include "features/heroes/HeroRescueHUDIcon.h"

#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/heroes/HeroRescueData.h"
#include "features/heroes/HeroRescueDialogController.h"
#include "gamedata/FromGameData.h"
#include "gamedata/events.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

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
