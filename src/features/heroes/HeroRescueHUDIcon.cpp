/*
 * Fills a HUD icon from the data of one rescue and shows its check mark while at least one of its
 * quests is completed. Init gathers the quest keys, sets sprite and caption, connects the tap and
 * ends with Refresh. Refresh asks the local player's QuestManager anew on each call, so it needs
 * the keys from Init but keeps no quest state.
 */
#include "features/heroes/HeroRescueHUDIcon.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/heroes/HeroRescueData.h"
#include "features/heroes/HeroRescueDialogController.h"
#include "features/quests/QuestManager.h"
#include "gamedata/FromGameData.h"
#include "gamedata/events.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void HeroRescueHUDIcon::Bind(engine::Binding& bind) {
  bind("icon", icon_, engine::Need::Optional);
  bind("caption", label_, engine::Need::Optional);
  bind("completedStateImage", completedStateImage_, engine::Need::Optional);
}

void HeroRescueHUDIcon::Init(const std::string& heroRescueID) {
  const HeroRescueData& rescue = FromGameData<HeroRescueDataManager>()->data(heroRescueID);
  for (const auto& part : rescue.parts) quests_.push_back(part.quest);
  SafeSetSpriteAsync(icon_, "shared", rescue.icon);
  // Accepts any arguments, so it serves both the direct call and the listener. The key is copied
  // because locale changes arrive after Init has returned.
  const auto showLabel = [this, key = rescue.label](const auto&...) { NullSafeSetTextFromLoc(label_, key); };
  showLabel();
  Listen<LocaleChanged>(showLabel);
  Object().GetOrAdd<engine::Button>().onClick.Add(
      [heroRescueID] { HeroRescueDialogController::PushHeroRescueDialog(heroRescueID); });
  Refresh();
}

void HeroRescueHUDIcon::Refresh() {
  // Without quests the mark is hidden, and a quest without an instance does not count.
  SafeSetActive(completedStateImage_, std::ranges::any_of(quests_, [](const std::string& key) {
                  const auto quest = LocalPlayer().Get<QuestManager>().GetQuestInstanceForKey(key);
                  return quest && quest->state == QuestInstanceState::Completed;
                }));
}

}  // namespace corvane
