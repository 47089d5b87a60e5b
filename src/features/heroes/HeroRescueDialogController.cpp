/*
 * Shows the heroes of one rescue as a list of cells, each driven by the state of its quest. Init
 * looks up the rescue, hands its parts to the list and calls Refresh, which also runs whenever a
 * story quest is updated or rewards are claimed. Refresh lets the cells read their quest states
 * again, then scrolls to the first part whose reward has not been claimed and picks the label of
 * the go button. Cells keep only the quest's key and look up the instance when they need it.
 */
#include "features/heroes/HeroRescueDialogController.h"

#include "account/ClientAccountData.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/festivals/EventActions.h"
#include "features/quests/QuestManager.h"
#include "features/quests/StoryQuestSummaryDialog.h"
#include "features/quests/events.h"
#include "features/rewards/QuestRewardControl.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/NumberText.h"
#include "gamedata/FromGameData.h"
#include "gamedata/HeroLookups.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/StarWidget.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

namespace {

constexpr const char* atlas = "atlas-hero-rescue";

QuestInstanceState StateOf(const std::string& quest) {
  // A quest without an instance counts as not started, so callers need no null check.
  const auto instance = LocalPlayer().Get<QuestManager>().GetQuestInstanceForKey(quest);
  return instance ? instance->state : QuestInstanceState::NotStarted;
}

/// Compares the numbers, so that "story_10" comes after "story_9".
std::string MostAdvancedStory() {
  constexpr std::string_view prefix = "story_";
  std::string furthest;
  // Starts below zero so that a region whose number can't be parsed, which counts as 0, can still
  // be chosen if there is nothing better. With "story_9" and "story_10" the result is "story_10";
  // on equal numbers the first region wins. Without a matching region the result is empty.
  std::int32_t highest = -1;
  for (const auto& region : LocalPlayer().Get<WorldMap>().ActiveStoryRegions()) {
    if (!region->regionKey.starts_with(prefix)) continue;
    const std::int32_t number =
        ParseInteger<std::int32_t>(std::string_view(region->regionKey).substr(prefix.size())).value_or(0);
    if (number > highest) furthest = region->regionKey, highest = number;
  }
  return furthest;
}

}  // namespace

void HeroRescueContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("headerText", headerText_);
  bind("descriptionText", descriptionText_);
  bind("characterNameText", characterNameText_, Need::Optional);
  bind("missingText", missingText_, Need::Optional);
  bind("heroImage", heroImage_);
  bind("stars", stars_, Need::Optional);
  bind("rewards", rewards_, Need::Optional);
  bind("claimButton", claimButton_);
}

void HeroRescueContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  claimButton_->onClick.Add(Bound(this, [this] { OnClaimRequest(); }));
}

void HeroRescueContentCell::Show(const HeroRescueData::Part& part) {
  // Stored first, because the state below, ShowRewards and a later claim all use this key.
  questKey_ = part.quest;
  NullSafeSetTextFromLoc(headerText_, part.header);
  NullSafeSetTextFromLoc(descriptionText_, part.description);
  if (const HeroData* hero = FindHero(part.name)) {
    NullSafeSetTextFromLoc(characterNameText_, hero->heroNameKey);
    if (stars_) stars_->SetStars(hero->natStars, 1, StarRankWidgetColor::Normal);
  }
  const QuestInstanceState state = StateOf(questKey_);
  const bool isRewarded = state == QuestInstanceState::Rewarded, isCompleted = state == QuestInstanceState::Completed;
  // The picture changes only once the reward has been claimed; a completed quest still shows the
  // "_off" sprite.
  SafeSetSpriteAsync(heroImage_, atlas, isRewarded ? part.name : part.heroSpriteOff(),
                     {.clearWhenLoading = true, .hidePreviousSpriteWhenLoading = true});
  // Completed shows an enabled claim button, Rewarded a disabled one with the claimed label, and
  // any other state the missing text without a button.
  SafeSetActive(missingText_, !isCompleted && !isRewarded);
  SafeSetActive(claimButton_, isCompleted || isRewarded);
  claimButton_->SetInteractable(isCompleted);
  if (engine::Text* label = GetTextLabel(claimButton_))
    NullSafeSetTextFromLoc(label, isRewarded ? "hero_rescue_claimed" : "hero_rescue_claim");
  ShowRewards();
}

void HeroRescueContentCell::ShowRewards() {
  const auto quest = LocalPlayer().Get<QuestManager>().GetQuestInstanceForKey(questKey_);
  // Falls back to the quest's definition, so rewards can be shown before the player has an
  // instance of the quest. If neither is found, the reward controls are left untouched.
  const auto info = quest ? std::optional(quest->questInfo) : QuestInfo::Find(questKey_);
  if (info)
    QuestRewardControl::ConfigureQuestRewardControlsForRewards(rewards_, info->questRewardItems, info->accountXpReward,
                                                               false);
}

void HeroRescueContentCell::OnClaimRequest() {
  // Looks up the instance at the time of the click and does nothing if there is none.
  if (const auto quest = LocalPlayer().Get<QuestManager>().GetQuestInstanceForKey(questKey_))
    StoryQuestSummaryDialog::onClaimRewardsButtonPressedStatic(quest);
}

void HeroRescueDialogController::PushHeroRescueDialog(const std::string& heroRescueID) {
  // Names the same atlas from which the cells take their hero pictures. The id is captured by
  // value, so the callback does not depend on the caller's string.
  CorvaneScreenDirector::Director().PushDialogPreloadAtlases(
      "HeroRescue", {atlas}, [heroRescueID](HeroRescueDialogController& dialog) { dialog.Init(heroRescueID); });
}

void HeroRescueDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("header", header_);
  bind("blurb", blurb_);
  bind.List("parts", parts_).Cells<HeroRescueContentCell>(this);
  bind("goButton", goButton_);
  bind("goButtonText", goButtonText_, Need::Optional);
}

void HeroRescueDialogController::OnCreated() {
  Listen<UpdatedStoryQuestEvent>([this](const auto&) { Refresh(); });
  Listen<QuestRewardsClaimedEvent>([this](const auto&) { Refresh(); });
  // The region is worked out on each click, so regions that became active while the dialog was
  // open are considered.
  goButton_->onClick.Add([] { PerformAction("worldmap|region|" + MostAdvancedStory()); });
}

void HeroRescueDialogController::Init(const std::string& heroRescueID) {
  // Throws KeyError for an unknown id, before any text is changed.
  const HeroRescueData& rescue = FromGameData<HeroRescueDataManager>()->data(heroRescueID);
  NullSafeSetTextFromLocOverride(header_, rescue.header);
  NullSafeSetTextFromLocOverride(blurb_, rescue.blurb);
  // Must come before Refresh, which searches Items() for the current part.
  ShowItems(*parts_, rescue.parts);
  Refresh();
}

void HeroRescueDialogController::Refresh() {
  parts_->ReconfigureAllCells();
  // Finds the first part not yet rewarded, which includes completed quests with a reward to claim.
  // For Rewarded, Completed, NotStarted this is index 1.
  const auto current = std::ranges::find_if(
      Items(), [](const auto& part) { return StateOf(part.quest) != QuestInstanceState::Rewarded; });
  std::string label = "label_button_go";
  if (current != Items().end()) {
    parts_->ScrollToIndexIE(static_cast<int>(current - Items().begin()), 25);
    // A completed quest keeps the general label, since its reward is claimed in the cell; an
    // unfinished one uses its own text. If all parts are rewarded, the list does not scroll and
    // the general label stays too.
    if (StateOf(current->quest) != QuestInstanceState::Completed) label = current->goText;
  }
  NullSafeSetTextFromLoc(goButtonText_, label);
}

}  // namespace corvane
