#include "battleview/results/GameOverWindow.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "account/items/Equipment.h"
#include "battle/flow/MissionInfo.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/festivals/EventActions.h"
#include "features/quests/QuestManager.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "foundation/Random.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr std::size_t fullTeam = 4;  // smaller teams are advised to take more heroes

}  // namespace

void GameOverWindow::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("continueButton", continueButton_);
  bind("continueButtonPriceText", continueButtonPriceText_, Optional);
  bind("undeadContinueButton", undeadContinueButton_, Optional);
  bind("undeadContinueButtonPriceText", undeadContinueButtonPriceText_, Optional);
  bind("endButton", endButton_);
  bind("currencyDisplay", currencyDisplay_, Optional);
  bind("missionNameText", missionNameText_, Optional);
  bind("equipMessage", equipMessage_, Optional);
  bind("tipMessage", tipMessage_, Optional);
  bind("equipNowButton", equipNowButton_, Optional);
}

void GameOverWindow::OnCreated() {
  ScreenDialogController::OnCreated();
  CancelOnDialogDividerClick = false;
  continueButton_->onClick.Add([this] { Answer(true); });
  endButton_->onClick.Add([this] { Answer(false); });
  if (undeadContinueButton_) undeadContinueButton_->onClick.Add([this] { OnUndeadContinueButtonClicked(); });
  if (equipNowButton_) equipNowButton_->onClick.Add([this] { EquipNow(); });
  SafeSetActive(equipNowButton_, false);
  SafeSetActive(equipMessage_, false);
  SafeSetActive(tipMessage_, false);
  Listen<StoreManager::Updated>([this](const auto&) { InitContinueButton(); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { InitContinueButton(); });
  InitContinueButton();
}

void GameOverWindow::Show(std::shared_ptr<MissionInfo> info, bool allowContinue,
                          std::function<void(bool continueRequested)> onResult) {
  onResult_ = std::move(onResult);
  allowContinue_ = allowContinue;
  InitContinueButton();
  NullSafeSetText(missionNameText_, info->missionName);
  SafeSetActive(missionNameText_, !info->missionName.empty());
  ShowAdvice(*info);
}

// --- continuing ---

const QxCurrency_Pair* GameOverWindow::Price() {
  const auto* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID("mission_continue", true);
  return offer && !offer->price.currencyPairs.empty() ? &offer->price.currencyPairs.front() : nullptr;
}

void GameOverWindow::InitContinueButton() {
  const QxCurrency_Pair* price = Price();
  const bool offered = allowContinue_ && price;
  const bool paid = isPaid && isPaid();
  const bool affordable = price && (paid || LocalPlayer().currency.CanAffordCurrencyPair(*price));
  SafeSetActive(continueButton_, offered && affordable);
  SafeSetActive(undeadContinueButton_, offered && !affordable);
  SafeSetActive(currencyDisplay_, offered);
  if (!price) {
    auto& store = LocalPlayer().Get<StoreManager>();
    if (allowContinue_ && !store.IsUpdating() && !std::exchange(hasAskedForOffers_, true)) store.RequestOffers();
    return;
  }
  if (paid) return NullSafeSetTextFromLoc(continueButtonPriceText_, "game_over_continue_paid");
  const CurrencyData* currency = GameData::Current().currencyData.Find(price->currencyKey);
  if (!currency || currency->IconString.empty()) return;
  for (const auto& label : {continueButtonPriceText_, undeadContinueButtonPriceText_})
    NullSafeSetTextFromLoc(label, "game_over_continue_with_price",
                           {Localized(currency->IconString), price->currencyAmount});
}

void GameOverWindow::OnUndeadContinueButtonClicked() {
  const QxCurrency_Pair* price = Price();
  const bool sells = GameData::Current().gameDefs.GetOr("mission_defeat_continue_contextual_store_enabled", false);
  if (sells && price && PresentStoreContextualDialogForCurrencyID(price->currencyKey)) return;
  TellPlayer("game_over_continue_insufficient_currency_title", "game_over_continue_insufficient_currency_message");
}

void GameOverWindow::Answer(bool continueRequested) {
  const auto onResult = std::exchange(onResult_, nullptr);
  CloseDialog();
  if (onResult) onResult(continueRequested);
}

bool GameOverWindow::OnBackButtonClicked() {
  Answer(false);
  return true;
}

// --- advice ---

/// Gives up the battle and opens the equipment screen from the map.
void GameOverWindow::EquipNow() {
  const std::string action = "worldmap|equipment|" + couldWearMore_.ToString();
  Answer(false);
  PerformAction(action);
}

std::shared_ptr<Character> GameOverWindow::HeroWhoCouldWearMore(const MissionInfo& mission) {
  const auto& allies = mission.ticket().allyIDs;
  const auto unused = LocalPlayer().getUnequippedEquipment();
  for (const auto& unit : mission.primaryTeam->getAllEntities()) {
    const auto hero = std::dynamic_pointer_cast<Character>(unit);
    if (!hero || std::ranges::count(allies, hero->uniqueID)) continue;
    const auto fits = [&](const std::shared_ptr<Equipment>& piece) {
      return !piece->IsCrown() && !hero->getEquipmentInSlot(piece->slot) && hero->CanEquipItem(*piece);
    };
    if (std::ranges::any_of(unused, fits)) return hero;
  }
  return nullptr;
}

void GameOverWindow::ShowAdvice(const MissionInfo& mission) {
  std::string tip;
  if (mission.primaryTeam->getAllEntities().size() < fullTeam) {
    tip = "defeat_tip_11";
  } else {
    if (const Row row = RandomTip()) tip = row.GetOr("string_id", "");
    const auto hero = HeroWhoCouldWearMore(mission);
    const bool asks = hero && GameData::Current().gameDefs.GetOr("prompt_hero_missing_equipment", false) &&
                      mission.missionType != MissionType::Coop2VBoss;
    SafeSetActive(equipMessage_, asks);
    SafeSetActive(equipNowButton_, asks && engine::Templates::Has("Equipment"));
    if (asks) couldWearMore_ = hero->uniqueID;
    if (asks) NullSafeSetTextFromLoc(equipMessage_, "no_equipment_message", {Localized(hero->GetName(false, true))});
  }
  SafeSetActive(tipMessage_, !tip.empty());
  if (!tip.empty()) NullSafeSetTextFromLoc(tipMessage_, tip);
}

Row GameOverWindow::RandomTip() {
  const CSVRowsByKey& tips = GameData::Current().defeatTipData;
  std::vector<Row> suiting;
  const auto add = [&](const std::string& quest) {
    for (const Row tip : tips.Find(quest))
      if (tip.GetOr("prereqAccountLevel", 0) <= LocalPlayer().AccountLevel()) suiting.push_back(tip);
  };
  auto& quests = LocalPlayer().Get<QuestManager>();
  for (const std::string& key : tips.Keys()) {
    const auto quest = key.empty() ? nullptr : quests.GetQuestInstanceForKey(key);
    if (key.empty() ||
        (quest && (quest->state == QuestInstanceState::Completed || quest->state == QuestInstanceState::Rewarded)))
      add(key);
  }
  return suiting.empty() ? Row() : suiting[Random::Index(suiting.size())];
}

}  // namespace corvane
