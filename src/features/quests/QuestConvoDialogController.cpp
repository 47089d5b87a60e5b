/*
 * Plays a conversation line by line within one dialog. playConvoWithID loads a row, sets up both
 * speakers and stores the row's next line and its event, and Advance uses these two when the
 * player taps a button or goes back. The dialog is confirmed when there is no next line or its row
 * cannot be found. ShowNPCConvo decides beforehand whether the dialog is pushed at all.
 */
#include "features/quests/QuestConvoDialogController.h"

#include <set>

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/heroes/HeroViewer.h"
#include "features/profile/UserAccountsManager.h"
#include "foundation/Clock.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

namespace {

/// Ignores taps that were meant for the previous line.
constexpr double tapDelay = 0.3;

}  // namespace

void QuestConvoCharacter::Bind(engine::Binding& bind) {
  bind("heroViewer", heroViewer_);
  bind("speechBubble", speechBubble_);
  bind("spokenText", spokenText_);
}

void QuestConvoCharacter::OnCreated() { heroViewer_->setPlayOnCelebrate(false); }

// Closes the bubble on every call, so Speak has to come after Show for the side that talks.
void QuestConvoCharacter::Show(const std::string& heroKey, const std::string& animID) {
  Object().SetActive(true);
  SafeSetActive(speechBubble_, false);
  // Both exchanges run before the branches, so the new hero and the new animation are remembered
  // together. The callback below reads animID_ when it runs, and so plays the latest animation if
  // another Show for the same hero came in between.
  const bool isOther = std::exchange(characterName_, heroKey) != heroKey;
  const bool movesOtherwise = std::exchange(animID_, animID) != animID;
  if (isOther)
    heroViewer_->SetHero(Character::FromHeroKey(heroKey), true,
                         Bound(this, [this] { heroViewer_->PlayAnimation(animID_); }));
  else if (movesOtherwise)
    heroViewer_->PlayAnimation(animID_);
}

void QuestConvoCharacter::Speak(const std::string& textToShow) {
  SafeSetActive(speechBubble_, true);
  NullSafeSetText(spokenText_, textToShow);
}

void QuestConvoCharacter::Hide() {
  heroViewer_->SetHero(nullptr);
  // The figure was removed above, so the name must be forgotten too. Otherwise a later Show for
  // the same hero would see no change and leave the viewer empty.
  characterName_.clear();
  animID_.clear();
  Object().SetActive(false);
}

void QuestConvoDialogController::ShowNPCConvo(const std::string& convoID, bool force) {
  static std::set<std::string> recentlySeenConvos;  // keys contain the player's id
  if (convoID.empty()) return;
  // The key is inserted before `force` is tested, so a forced showing also counts as seen for
  // later calls without it.
  const bool isNew = recentlySeenConvos.insert(LocalPlayer().KesplayerGukey().ToString() + convoID).second;
  if (!isNew && !force) return;
  ScreenDirector::Director().PushDialogWithKey(
      "NPCDialog", [convoID](QuestConvoDialogController& dialog) { dialog.InitWithConvoID(convoID); });
}

void QuestConvoDialogController::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("charLeftLocation", left_.character);
  bind("nameTextLeftBG", left_.namePlate, Need::Optional);
  bind("nameTextLeft", left_.name, Need::Optional);
  bind("charRightLocation", right_.character);
  bind("nameTextRightBG", right_.namePlate, Need::Optional);
  bind("nameTextRight", right_.name, Need::Optional);
  bind("nextSequenceButton", nextSequenceButton_);
  bind("nextSequenceButtonText", nextSequenceButtonText_, Need::Optional);
  bind("nextSequenceBackgroundButton", nextSequenceBackgroundButton_, Need::Optional);
}

void QuestConvoDialogController::OnCreated() {
  ScreenDialogController::OnCreated();
  CancelOnDialogDividerClick = false;
  for (const auto& button : {nextSequenceButton_, nextSequenceBackgroundButton_})
    if (button) button->onClick.Add([this] { Advance(); });
}

// Going back moves on to the next line like a tap, and returns true even if Advance ignores it.
bool QuestConvoDialogController::OnBackButtonClicked() {
  Advance();
  return true;
}

bool QuestConvoDialogController::playConvoWithID(const std::string& convoID) {
  // Each line restarts the time that Advance compares with tapDelay. If a second tap follows 0.1
  // seconds after the first, it is ignored and the new line stays.
  convoStartTime_ = Clock::Seconds();
  for (const Side* side : {&left_, &right_}) SafeSetActive(side->namePlate, false);
  const Row line = GameData::Current().questConvosData.Find(convoID);
  if (!line) {
    Logger::Error("** QuestConvoDialogController: couldn't find convoID to play: " + convoID, Logger::LocalAndRemote);
    return false;
  }
  currentConvoPostClickEvent_ = line.GetOr("eventToDoAfterClick", "");
  nextConvoID_ = line.GetOr("nextDialog", "");
  const std::string speaker = line.GetOr("speakerSide", ""), name = line.GetOr("speakerName", "");
  for (const auto& [side, suffix] : {std::pair(&left_, "Left"), {&right_, "Right"}}) {
    const bool speaks = EqualsIgnoringCase(speaker, suffix);
    if (speaks && !name.empty()) {
      SafeSetActive(side->namePlate, true);
      NullSafeSetTextFromLoc(side->name, name);
    }
    const std::string hero = line.GetOr(std::string("characterPortrait") + suffix, "");
    // A side without a portrait is hidden and skipped, so the speaking side needs one for its text
    // to appear. Its name plate does not depend on it.
    if (hero.empty()) {
      side->character->Hide();
      continue;
    }
    side->character->Show(hero, line.GetOr(std::string("characterAnim") + suffix, ""));
    if (speaks)
      side->character->Speak(
          ReplaceAll(Localized(line.GetOr("stringID", "")), "%p", AsTyped(LocalPlayer().AccountName())));
  }
  const std::string caption = line.GetOr("nextDialogButtonTextOverride", "");
  NullSafeSetTextFromLoc(nextSequenceButtonText_, caption.empty() ? "quest_talk_continue" : caption);
  return true;
}

void QuestConvoDialogController::Advance() {
  // While the player enters a new name in another dialog, the conversation waits.
  if (Clock::Seconds() - convoStartTime_ < tapDelay || Director().CurrentDialog() != this) return;
  // This must be read before playConvoWithID, which overwrites the event with that of the next
  // line.
  const bool editsName = currentConvoPostClickEvent_ == "editPlayerName";
  // The copy keeps the argument unchanged while playConvoWithID assigns a new value to
  // nextConvoID_.
  if (nextConvoID_.empty() || !playConvoWithID(std::string(nextConvoID_))) DialogDidConfirm();
  if (editsName) UserAccountsManager::ShowEditPlayerName();
}

}  // namespace corvane
