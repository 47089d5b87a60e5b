/*
 * Chooses the story quests that get an icon and runs a single such icon. QuestsToShow yields the
 * keys, Init ties an icon to the quest of one key, and Refresh then updates the completed mark and
 * closes the title box when its time is up. What the player has already seen is noted in the quest
 * instance and not in the icon, so it also affects the rank and a later Init for that quest.
 */
#include "features/quests/QuestHudIcon.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/Tween.h"
#include "features/heroes/HeroRescueData.h"
#include "features/quests/QuestManager.h"
#include "features/quests/StoryQuestSummaryDialog.h"
#include "foundation/Clock.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "gamedata/FromGameData.h"
#include "gamedata/GameData.h"
#include "gamedata/events.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using State = QuestInstanceState;

namespace {

/// The main story comes first, then completed quests, then quests that the player has not looked at.
HudIcon::Rank RankOf(const QuestInstance& quest) {
  // viewedSummary has no effect while a quest is completed. A completed side quest that was looked
  // at gets priority 1, sortValue 0 and does not yield to others.
  return {.isLater = quest.state == State::Rewarded,
          .priority = quest.questInfo.questType == "main" ? 0 : 1,
          .sortValue = quest.state == State::Completed ? 0 : 1,
          .yieldsToOthers = quest.state != State::Completed && quest.viewedSummary,
          .key = LowerCase(quest.questInfo.questKey)};
}

}  // namespace

std::vector<std::string> QuestHudIcon::QuestsToShow() {
  auto& manager = LocalPlayer().Get<QuestManager>();
  const auto& rescues = *FromGameData<HeroRescueDataManager>();
  std::vector<std::string> keys;
  const auto add = [&](const QuestManager::Quests& quests) {
    for (const auto& quest : quests) {
      const QuestInfo& info = quest->questInfo;
      // Rescues have their own icons.
      if (info.IsStoryQuest() && info.IsActiveForTimespan() && !rescues.ActiveHeroRescuesHasQuestKey(info.questKey))
        keys.push_back(info.questKey);
    }
  };
  add(manager.GetQuestsWithState(State::Completed, false));
  add(manager.GetQuestsWithState(State::Active, true));  // also begins quests that have become possible
  return keys;
}

void QuestHudIcon::Bind(engine::Binding& bind) {
  bind("icon", mainIcon_);
  bind("caption", caption_, engine::Need::Optional);
  bind("completedStateImage", completedStateImage_, engine::Need::Optional);
  bind("infoTextBox", infoTextBox_, engine::Need::Optional);
  bind("infoText", infoText_, engine::Need::Optional);
}

// Each call adds click handlers, so call it once per icon.
void QuestHudIcon::Init(const std::string& questKey) {
  questInstance_ = LocalPlayer().Get<QuestManager>().GetQuestInstanceForKey(questKey);
  // The handlers below use questInstance_ without a check, so they are added only if the quest was
  // found.
  if (!questInstance_) return;
  const QuestInfo& info = questInstance_->questInfo;
  SafeSetSpriteAsync(mainIcon_, "shared", info.icon);
  NullSafeSetTextFromLoc(caption_, info.questType == "main" ? "questui_hud_main" : "questui_hud_side");
  // Runs once directly and again at each change of language. It accepts any arguments, so that it
  // fits both the plain call and the event.
  const auto showTitle = [this](const auto&...) {
    const std::string& title = questInstance_->questInfo.titleText;
    SafeRequest(toolTip_, title, {}, true);
    NullSafeSetTextFromLoc(infoText_, "questui_hud_title", {Localized(title)});
  };
  showTitle();
  Listen<LocaleChanged>(showTitle);
  Object().GetOrAdd<engine::Button>().onClick.Add([this] {
    questInstance_->viewedSummary = true;
    StoryQuestSummaryDialog::PushQuestDialog(questInstance_);
  });
  const auto* screen = Object().GetInParents<ScreenController>();
  // Show only one title at a time, since they cover the map.
  const bool hasRoom = screen && screen->ScreenKey() == "WorldMap" &&
                       std::ranges::none_of(Object().Parent()->Children(), [this](engine::SceneObject* icon) {
                         const auto* other = icon->Get<QuestHudIcon>();
                         return other && other != this && other->infoTextBox_ && other->infoTextBox_->ActiveSelf();
                       });
  // The box of an icon that was set up earlier takes the room, so the order of the Init calls
  // decides whose title is shown. A title that was closed before does not return.
  SafeSetActive(infoTextBox_,
                hasRoom && !questInstance_->viewedHudInfo && !questInstance_->questInfo.titleText.empty());
  if (infoTextBox_) infoTextBox_->GetOrAdd<engine::Button>().onClick.Add([this] { CloseInfo(); });
  // The deadline must be set before Refresh, which closes the box once the clock has passed
  // closeAfterTime_.
  ShowInfoForAWhile();
  Refresh();
}

void QuestHudIcon::Refresh() {
  if (!questInstance_) return;
  SafeSetActive(completedStateImage_, questInstance_->IsCompleted());
  // viewedHudInfo is already set while the box is still shrinking, so this check also keeps
  // Refresh from starting the animation again.
  if (questInstance_->viewedHudInfo || !infoTextBox_ || !infoTextBox_->ActiveInTree()) return;
  // Behind a dialog each Refresh moves the deadline. With the default of 4 seconds and the last
  // such call at second 10, the box is closed by the first Refresh after second 14.
  if (ScreenDirector::Director().CurrentDialog())
    ShowInfoForAWhile();  // the player cannot read it behind a dialog
  else if (Clock::Seconds() > closeAfterTime_)
    CloseInfo();
}

void QuestHudIcon::ShowInfoForAWhile() {
  closeAfterTime_ = Clock::Seconds() + GameData::Current().gameDefs.GetOr("quest_text_flyout_autoclose_time", 4.0);
}

void QuestHudIcon::CloseInfo() {
  questInstance_->viewedHudInfo = true;
  // The width shrinks to 0 while the height stays, and only then is the box deactivated. The
  // closure keeps the box itself rather than the icon, so it does not need the icon to exist at
  // the end.
  engine::Tween::Scale(*infoTextBox_, {0, 1}, 0.2f).Ease("InQuad").Then([box = infoTextBox_] {
    SafeSetActive(box, false);
  });
}

HudIcon::Rank QuestHudIcon::GetRank() const { return questInstance_ ? RankOf(*questInstance_) : Rank{.isLater = true}; }

}  // namespace corvane
