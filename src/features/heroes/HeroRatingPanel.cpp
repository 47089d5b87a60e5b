/*
 * Shows how the community rated a hero and lets the player choose and send a rating. Init is the
 * centre: it stores the hero's name, asks HeroRatingManager for the community's counts and shows
 * the player's stored vote. Clicks on a level only change currentRating_; the vote is sent by the
 * separate send button, and success leads back to Init. Answers may arrive after the panel has
 * moved on to another hero, so the callbacks compare their own copy of the name with xmlName_.
 */
#include "features/heroes/HeroRatingPanel.h"

#include <cmath>

#include "account/ClientAccountData.h"
#include "account/HeroCollection.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/heroes/HeroRatingManager.h"
#include "foundation/Localized.h"
#include "gamedata/HeroLookups.h"
#include "protocol/leaderboard.h"
#include "ui/controls/QxSliderExtensions.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void HeroRatingPanel::Bind(engine::Binding& bind) {
  using enum engine::Need;
  // The order high, mid, low must match the part names below and the counts in ShowRating, as all
  // three are joined by index.
  levels_[0].name = QxLeaderboard_Definitions::GLOBAL_HIGH_HERO_RATINGS;
  levels_[1].name = QxLeaderboard_Definitions::GLOBAL_MID_HERO_RATINGS;
  levels_[2].name = QxLeaderboard_Definitions::GLOBAL_LOW_HERO_RATINGS;
  for (std::size_t i = 0; i < levels_.size(); ++i) {
    Level& level = levels_[i];
    const std::string part = std::array{"high", "mid", "low"}[i];
    bind(part + "Slider", level.slider, Optional);
    bind(part + "Amount", level.amount, Optional);
    bind(part + "RatingButton", level.button);
    bind(part + "On", level.on, Optional);
    bind(part + "Off", level.off, Optional);
  }
  bind("currentRatingContainer", currentRatingContainer_, Optional);
  bind("currentRatingStatusLabel", currentRatingStatusLabel_, Optional);
  bind("rateHeroLabel", rateHeroLabel_, Optional);
  bind("rateHeroUnavailable", rateHeroUnavailable_, Optional);
  bind("rateHeroButton", rateHeroButton_);
}

void HeroRatingPanel::OnCreated() {
  // Copies the level's name into the handler, so Bind must have filled in the names before.
  for (const Level& level : levels_) level.button->onClick.Add([this, name = level.name] { OnRatingSelected(name); });
  rateHeroButton_->onClick.Add([this] { OnSendHeroRating(); });
}

bool HeroRatingPanel::CanDisplayHero(const Character& hero) const { return hero.IsUsableInCombat(); }

void HeroRatingPanel::setCharacter(std::shared_ptr<Character> hero) {
  PanelBase::setCharacter(hero);
  // A null hero reaches only the base class; the name and texts shown here stay as they were.
  if (hero) Init(hero->BaseXMLName);
}

void HeroRatingPanel::Init(const std::string& xmlName) {
  xmlName_ = xmlName;
  // The loading state must be set before the request, because cached ratings are passed to
  // ShowRating during the call and would otherwise be overwritten by it.
  NullSafeSetTextFromLoc(currentRatingStatusLabel_, "heroRating_loadingRating");
  SafeSetActive(currentRatingContainer_, false);
  LocalPlayer().Get<HeroRatingManager>().GetCommunityRatingForHero(
      xmlName, Bound(this, [this, xmlName](const HeroRating* rating) {
        // Drops an answer for a hero who is no longer the one shown.
        if (xmlName == xmlName_) ShowRating(rating);
      }));
  ShowChoice();
}

void HeroRatingPanel::ShowRating(const HeroRating* rating) {
  // Three outcomes: enough votes show the sliders, too few votes show a hint, and null shows a
  // loading error.
  const bool isTelling = rating && rating->IsTelling();
  SafeSetActive(currentRatingContainer_, isTelling);
  NullSafeSetTextFromLoc(currentRatingStatusLabel_, isTelling ? "heroRating_currentRating"
                                                    : rating  ? "heroRating_notEnoughRatings"
                                                              : "heroRating_loadRatingError");
  // Also protects the code below from a null rating and from dividing by zero, as a telling rating
  // has at least 4 votes.
  if (!isTelling) return;
  const std::array counts{rating->highRatingCount, rating->midRatingCount, rating->lowRatingCount};
  for (std::size_t i = 0; i < levels_.size(); ++i) {
    const float part = static_cast<float>(counts[i]) / static_cast<float>(rating->GetRatingCount());
    SafeSetValue(levels_[i].slider, part);
    // Each share is rounded on its own, so the sum can differ from 100: counts of 5, 2, 1 are
    // 62.5, 25 and 12.5 percent, shown as 62, 25 and 12 with the default rounding to even.
    NullSafeSetTextFromLoc(levels_[i].amount, "heroRating_percentage", {std::nearbyint(part * 100)});
  }
}

void HeroRatingPanel::ShowChoice() {
  const HeroData* hero = FindHero(xmlName_);
  const bool mayRate = LocalPlayer().Get<HeroCollection>().isHeroInCollection(xmlName_);
  SafeSetActive(rateHeroLabel_, hero != nullptr);
  if (hero) NullSafeSetTextFromLoc(rateHeroLabel_, "heroRating_howWouldYouRateHero", {Localized(hero->heroNameKey)});
  SafeSetActive(rateHeroUnavailable_, !mayRate);
  const std::string own = LocalPlayer().Get<HeroRatingManager>().GetPlayerRatingForHero(xmlName_);
  if (engine::Text* caption = GetTextLabel(rateHeroButton_))
    caption->SetText(Localized(own.empty() ? "heroRating_sendRating" : "heroRating_updateRating"));
  // Preselects the stored vote. The send button stays disabled until the player picks a different
  // level.
  OnRatingSelected(own);
}

void HeroRatingPanel::OnRatingSelected(const std::string& rating) {
  currentRating_ = rating;
  const ClientAccountData& player = LocalPlayer();
  // Sending needs a chosen level, a hero in the collection and a choice that differs from the
  // stored vote.
  rateHeroButton_->SetInteractable(!rating.empty() && player.Get<HeroCollection>().isHeroInCollection(xmlName_) &&
                                   player.Get<HeroRatingManager>().GetPlayerRatingForHero(xmlName_) != rating);
  for (const Level& level : levels_) {
    SafeSetActive(level.on, rating == level.name);
    SafeSetActive(level.off, rating != level.name);
  }
}

void HeroRatingPanel::OnSendHeroRating() {
  if (xmlName_.empty() || currentRating_.empty()) return;
  LocalPlayer().Get<HeroRatingManager>().ReportRating(
      xmlName_, currentRating_, Bound(this, [this, xmlName = xmlName_](bool success) {
        // After a failure the selection is kept, so the player can press send again.
        if (!success || xmlName != xmlName_) return;
        // The manager has already stored the vote, so this shows the new caption and disables the
        // send button.
        Init(xmlName);
        auto* dialog = closeDialog_ ? Object().GetInParents<ScreenDialogController>() : nullptr;
        if (dialog) dialog->DialogDidConfirm();
      }));
}

void HeroRatingDialog::Bind(engine::Binding& bind) {
  ScreenDialogController::Bind(bind);
  bind("panel", panel_);
}

void HeroRatingDialog::Init(const std::string& xmlName) {
  // Set before Init, so that a successful vote in this panel also confirms the dialog.
  panel_->SetCloseDialog(true);
  panel_->Init(xmlName);
}

}  // namespace corvane
