#include "features/fusion/FusionState.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/Gold.h"
#include "account/HeroCollection.h"
#include "battle/units/Character.h"
#include "battle/units/HeroTables.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "features/friends/FriendsManager.h"
#include "features/fusion/FusionMaterialChecks.h"
#include "features/fusion/FusionScreenController.h"
#include "features/fusion/MaterialSlots.h"
#include "features/fusion/SkillUpDialogController.h"
#include "features/fusion/XPGainedInfoPanel.h"
#include "features/heroes/CharacterPortraitRankup.h"
#include "features/launch/CharacterChooserScrollViewController.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "gamedata/FromGameData.h"
#include "gamedata/GameData.h"
#include "gamedata/HeroLookups.h"
#include "protocol/account.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/FloatyTextManager.h"

namespace corvane {
namespace {

constexpr float notReadyOpacity = 0.55f;

}  // namespace

bool IsFullyGrown(const Character& hero) {
  return hero.isRankUnlocked() && hero.isMaxSkilled() && hero.IsMaxLevel() &&
         hero.Rank >= GameData::Current().gameDefs.GetOr("rankup_fusion_max_rank", 3) && hero.IsMaxRankXP();
}

bool CheckTrueEligibility_Gold(std::int64_t goldCost) {
  if (HasGold(goldCost)) return true;
  ScreenDirector::Director().PopAllDialogs();
  if (!PresentStoreContextualDialogForCurrencyID(gold)) TellPlayer("refusal_title", "store_insufficient_currency");
  return false;
}

std::int64_t FusionState::PriceOf(const std::string& offerID) {
  const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(offerID, true);
  if (!offer) return 0;
  const auto& price = offer->price.currencyPairs;
  const auto marks = std::ranges::find(price, gold, &QxCurrency_Pair::currencyKey);
  return marks == price.end() ? 0 : marks->currencyAmount;
}

// --- entering and leaving ---

void FusionState::PreEnterState(Hero target) {
  targetCharacter_ = std::move(target);
  screen_.xpGainedInfoPanel->ShowBonus(0);
  screen_.characterChooser->SetSkillUpCharacters(GetSkillUpIDsForFusionTarget());
  EnterState();
  screen_.characterChooser->SetFilters(GetChooserFilters());
  MaterialsChanged();
}

void FusionState::PreLeaveState() {
  screen_.materials->Clear();
  LeaveState();
}

// --- taps ---

void FusionState::OnClick() { Eligible() ? OnEligibleClick() : OnIneligibleClick(); }

void FusionState::OnEligibleClick() {
  if (!targetCharacter_) return;
  CheckFusionMaterials(*targetCharacter_, screen_.materials->fodderCharacters(),
                       Bound(&screen_, [this] { SendRequest(); }), ChecksToExclude());
}

void FusionState::OnSlotTapped(Slot& slot) {
  if (const Hero hero = slot.GetCharacter()) screen_.toggleCharacter(hero, false);
}

void FusionState::toggleMaterialCharacter(const Hero& hero, bool) {
  auto& chooser = *screen_.characterChooser;
  if (Slot* slot = screen_.materials->Holding(hero->uniqueID)) {
    slot->setCharacter(nullptr);
    chooser.DeselectCharacterWithID(hero->uniqueID);
  } else if (std::ranges::count(chooser.SelectedCharacterIDs(), hero->uniqueID) > 0) {
    if (Slot* free = screen_.materials->FirstFree()) free->setCharacter(hero);
  }
  MaterialsChanged();
}

void FusionState::MaterialsChanged() {
  const bool isReady = Eligible();
  screen_.button->SetInteractable(isReady || ExplainsWhatIsMissing());
  screen_.button->Object().GetOrAdd<engine::CanvasGroup>().SetOpacity(
      isReady || !ExplainsWhatIsMissing() ? 1 : notReadyOpacity);
  RefreshXPInfo();
}

// --- available heroes ---

std::vector<QxGukey> FusionState::GetBusyIDs() const {
  std::vector<QxGukey> busy;
  if (state() != FusionStateEnum::Empty) {
    busy = LocalPlayer().getOccupiedItemIDs();
    if (const auto* friends = LocalPlayer().Find<FriendsManager>())
      busy.push_back(friends->GetLocalRepresentativeHeroGukey());
  }
  for (const Hero& hero : screen_.characterChooser->GetDisplayedCharacters())
    if (IsBusy(*hero)) busy.push_back(hero->uniqueID);
  return busy;
}

bool FusionState::IsBusy(const Character& hero) const {
  if (IsShownButBusy(hero)) return true;
  if (targetCharacter_) {
    if (!targetCharacter_->IsUsableInCombat() && hero.Stars != targetCharacter_->Stars) return true;
    if (hero.uniqueID == targetCharacter_->uniqueID || IsFullyGrown(*targetCharacter_)) return true;
  }
  if (state() != FusionStateEnum::Empty && hero.IsLocked) return true;
  return IsFullyGrown(hero);
}

std::vector<QxGukey> FusionState::GetSkillUpIDsForFusionTarget() const {
  std::vector<QxGukey> ids;
  if (!targetCharacter_ || targetCharacter_->isMaxSkilled()) return ids;
  for (const Hero& hero : LocalPlayer().getAllHeroes())
    if (hero->uniqueID != targetCharacter_->uniqueID && IsHeroUsableInTraining(*targetCharacter_, *hero))
      ids.push_back(hero->uniqueID);
  return ids;
}

// --- expected progress ---

void FusionState::RefreshXPInfo() {
  const auto progress = targetCharacter_ ? GetProgress() : std::nullopt;
  if (progress)
    screen_.xpGainedInfoPanel->Show(*targetCharacter_, progress->percent, progress->text);
  else
    screen_.xpGainedInfoPanel->Hide();
}

std::optional<FusionState::Progress> FusionState::GetProgress() const {
  const Character& hero = *targetCharacter_;
  const float bonus = LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::FusionXPIncrease);
  std::int64_t added = 0;
  for (const Hero& material : screen_.materials->fodderCharacters())
    added += material->SacrificeXPForFusion(hero, bonus);

  std::int64_t xpIntoLevel = 0;
  const std::int32_t now = hero.getLevelAfterAddingXp(0), then = hero.getLevelAfterAddingXp(added, &xpIntoLevel);
  if (hero.isLevelMaxLevel(then)) return Progress{1, Localized("fusion_newlevel_max", {now})};
  const auto tables = FromGameData<HeroTables>();
  const std::int64_t needed =
      tables->xpRequiredForLevelAtStars(then + 1, hero.Stars) - tables->xpRequiredForLevelAtStars(then, hero.Stars);
  return Progress{needed > 0 ? static_cast<float>(xpIntoLevel) / static_cast<float>(needed) : 1,
                  now == then ? std::string() : Localized("fusion_newlevel", {now, then})};
}

// --- request ---

std::vector<QxGukey> FusionState::MaterialIDs() const {
  std::vector<QxGukey> ids;
  for (const Hero& hero : screen_.materials->fodderCharacters()) ids.push_back(hero->uniqueID);
  return ids;
}

bool FusionState::CheckTrueEligibility() { return CheckTrueEligibility_Gold(GetCost()); }

bool FusionState::BeforeSending() {
  oldUpgradeCounts_ = targetCharacter_->AbilityUpgradeCount;
  screen_.isAsking = true;
  const bool canSucceed = CheckTrueEligibility();
  if (canSucceed) screen_.onPreRequestSend();
  return !canSucceed;
}

bool FusionState::WasGranted(ResponseResult result, const QxServerResponse* response, bool isExplained) {
  screen_.isAsking = false;
  if (!response || !response->success) {
    screen_.onRequestFailure();
    if (!isExplained) TellFailure(result, response);
    return false;
  }
  targetCharacter_ = targetCharacter_ ? LocalPlayer().getHeroByID(targetCharacter_->uniqueID) : nullptr;
  if (!targetCharacter_) return screen_.EnterState(FusionStateEnum::Empty), false;
  ShowUpgradeMessages(*targetCharacter_, oldUpgradeCounts_);
  return true;
}

void FusionState::OnRequestSuccess(const char* floatyLocKey, float bonusXPMultiplier) {
  for (const Hero& hero : screen_.materials->fodderCharacters())
    LocalPlayer().Get<HeroCollection>().SetHeroSeen(hero->XmlName());
  screen_.materials->Clear();
  screen_.characterChooser->SetSelectedCharacterIDs({targetCharacter_->uniqueID});
  if (floatyLocKey)
    screen_.floatyTextManager->factory(FloatyTextType::Crit, Localized(floatyLocKey), 0, screen_.button->Object(), 10);
  screen_.onRequestSuccess();
  // Must come last, since the calls above hide the bonus.
  const float least = LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::CriticalFusionMultiplierBonus);
  screen_.xpGainedInfoPanel->ShowBonus(bonusXPMultiplier >= least ? bonusXPMultiplier : 0);
}

}  // namespace corvane
