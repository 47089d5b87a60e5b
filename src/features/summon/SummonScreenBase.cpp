#include "features/summon/SummonScreenBase.h"

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/store/ContextualOffers.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "protocol/telemetry.h"
#include "session/BuildConfig.h"
#include "ui/RunningTutorials.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/texts/FloatyTextManagerReward.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void SummonScreenBase::Bind(engine::Binding& bind) {
  ScreenController::Bind(bind);
  using enum engine::Need;
  bind("itemsPanel", itemsPanel);
  bind("backButton", closeButton_, Optional);
  bind("okButton", okButton_, Optional);
  bind("summon1Button", summon1Button_);
  bind("summon1ButtonText", summon1ButtonText_, Optional);
  bind("undeadSummon1Button", undeadSummon1Button_, Optional);
  bind("undeadSummon1ButtonText", undeadSummon1ButtonText_, Optional);
  bind("summon10Button", summon10Button_, Optional);
  bind("summon10ButtonText", summon10ButtonText_, Optional);
  bind("undeadSummon10Button", undeadSummon10Button_, Optional);
  bind("undeadSummon10ButtonText", undeadSummon10ButtonText_, Optional);
  bind("effects", effects_, Optional);
}

void SummonScreenBase::OnCreated() {
  summon1Button_->onClick.Add([this] { Summon(1); });
  if (summon10Button_) summon10Button_->onClick.Add([this] { Summon(MultiQuantity()); });
  for (const auto& button : {undeadSummon1Button_, undeadSummon10Button_})
    if (button) button->onClick.Add([this] { OnUndeadSummonButtonClicked(); });
  if (okButton_) okButton_->onClick.Add([this] { BackToOffer(); });
  Listen<CharacterRosterChangeMessage>([this](const auto&) { ShowCounts(); });
  Listen<InventoryDataChangeMessage>([this](const auto&) { ShowCounts(); });
  Listen<StoreManager::Updated>([this](const auto&) { SetSummonButtonVisibility(); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { SetSummonButtonVisibility(); });
}

void SummonScreenBase::BeginScreen() {
  SetBusy(false);
  itemsPanel->SetOnSelectCallback([this](bool allowMulti, bool summon) {
    offerAllowsMulti_ = allowMulti;
    PlayEffect("summon_reset");
    BackToOffer();
    if (summon) Summon(1);
  });
  HideResults();
  itemsPanel->SelectDefault();
}

void SummonScreenBase::ScreenDidAppear() {
  if (!isBusy_ || isAsking_) return;
  SetBusy(false);
  BackToOffer();
  Run(ShowTriggeredOffer());
}

void SummonScreenBase::BackToOffer() {
  HideResults();
  ShowCounts();
  SafeSetActive(okButton_, false);
  OnOfferSelected();
  SetSummonButtonVisibility();
}

void SummonScreenBase::NavigateToSubscene(const std::string& buttonName, const std::string&,
                                          std::function<void()> onDone) {
  engine::SceneObject* found = itemsPanel->Object().Find(buttonName);
  if (auto* button = found && found->ActiveInTree() ? found->Get<engine::Button>() : nullptr)
    button->Click();
  else
    Logger::Warning("The summon screen has no active button " + buttonName);
  if (onDone) onDone();
}

// --- prices ---

std::int32_t SummonScreenBase::TimesAffordable() const {
  const auto& store = LocalPlayer().Get<StoreManager>();
  const std::string& offer = itemsPanel->GetSummonOfferId();
  // Unknown offers would count as affordable.
  if (offer.empty() || !store.GetStoreOfferForOfferID(offer, true)) return 0;
  return store.GetNumberOfTimesStoreOfferCanBeAfforded(offer);
}

std::int32_t SummonScreenBase::MultiQuantity() const {
  return TruncateToInt32(LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::HeroCoreMultiOpenCount));
}

void SummonScreenBase::SetSummonButtonVisibility() {
  const std::string& id = itemsPanel->GetSummonOfferId();
  const bool isKnown = !id.empty() && LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(id, true);
  const bool shown = isKnown && !isBusy_;
  const bool multi = shown && offerAllowsMulti_ && MultiQuantity() >= 1;
  const std::int32_t times = shown ? TimesAffordable() : 0;
  SafeSetActive(summon1Button_, shown && times >= 1);
  SafeSetActive(undeadSummon1Button_, shown && times < 1);
  SafeSetActive(summon10Button_, multi && times >= 2);
  SafeSetActive(undeadSummon10Button_, multi && times < 2);
  summon1Button_->SetInteractable(true);
  if (shown) RefreshSummonButtonText();
}

void SummonScreenBase::RefreshSummonButtonText() {
  const QxStore_OfferItem* offer =
      LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(itemsPanel->GetSummonOfferId(), true);
  if (!offer || offer->price.currencyPairs.empty()) return;
  const QxCurrency_Pair& price = offer->price.currencyPairs.front();
  const CurrencyData* currency = GameData::Current().currencyData.Find(price.currencyKey);
  std::string icon = currency ? currency->IconString : "";
  if (icon.empty() && price.currencyKey.starts_with("shard_")) icon = "icon_fragment";
  if (icon.empty()) return;
  for (const auto& text : {summon1ButtonText_, undeadSummon1ButtonText_})
    NullSafeSetTextFromLoc(text, "summon_button_with_price", {Localized(icon), price.currencyAmount});
  const std::int32_t quantity = std::min(std::max(TimesAffordable(), 2), MultiQuantity());
  for (const auto& text : {summon10ButtonText_, undeadSummon10ButtonText_})
    NullSafeSetTextFromLoc(text, "summon_button_with_price_with_quantity",
                           {Localized(icon), price.currencyAmount * quantity, quantity});
}

void SummonScreenBase::OnUndeadSummonButtonClicked() {
  const auto* tutorials = Services::Find<RunningTutorials>();
  const QxStore_OfferItem* offer =
      LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(itemsPanel->GetSummonOfferId(), true);
  if ((tutorials && tutorials->ScriptIsActive()) || !offer || offer->price.currencyPairs.empty()) return;
  const auto& pairs = offer->price.currencyPairs;
  const auto isHeld = [](const QxCurrency_Pair& pair) {
    return LocalPlayer().currency.getCurrency(pair.currencyKey) >= pair.currencyAmount;
  };
  const bool isSecond = pairs.size() > 1 && (isHeld(pairs[0]) || !isHeld(pairs[1]));
  if (!isSecond && PresentStoreContextualDialogForCurrencyID(pairs[0].currencyKey)) return;
  const std::string& missing = pairs[isSecond ? 1 : 0].currencyKey;
  const CurrencyData* currency = GameData::Current().currencyData.Find(missing);
  TellPlayer(
      "summon_error_insufficient_items_title",
      Localized("summon_error_insufficient_items_message", {currency ? Localized(currency->TitlePluralKey) : missing}));
}

// --- summoning ---

void SummonScreenBase::PlayEffect(const char* name) {
  engine::SceneObject* effect = effects_ ? effects_->Find(name) : nullptr;
  if (!effect) return;
  effect->SetActive(false);
  effect->SetActive(true);
}

void SummonScreenBase::SetBusy(bool busy) {
  isBusy_ = busy;
  itemsPanel->SetEnableSelection(!busy);
  if (closeButton_) closeButton_->SetInteractable(!busy);
  SafeSetActive(okButton_, false);
}

void SummonScreenBase::Summon(std::int32_t maxQuantity) {
  if (isBusy_ || itemsPanel->GetSummonOfferId().empty()) return;
  BackToOffer();  // it stays if the player cancels
  const std::int32_t times = TimesAffordable();
  if (times < 1) return TellPlayer("insufficient_currency", "summon_error_insufficient_currency_generic");
  WithRoom(Bound(this, [this, quantity = std::min(std::max(times, 2), maxQuantity)] { Buy(quantity); }));
}

void SummonScreenBase::Buy(std::int32_t quantity) {
  const std::string offerID = itemsPanel->GetSummonOfferId();
  Logger::Log("summon purchase offer " + offerID);
  PlayEffect("summon_activate");
  heldOffers_ = LocalPlayer().Get<ContextualOffers>().SetContextualOfferTriggeredCallback(
      Bound(this, [this](const std::string& contextualOfferID) { triggeredOffers_.push_back(contextualOfferID); }));
  SetBusy(true);
  isAsking_ = true;
  SetSummonButtonVisibility();
  using Context = QxTelemetry_TelemetryPurchaseContext;
  const bool isLesson = !tutorialFakeSummonHeroID.empty();
  const auto send = [&](auto request, QxItem_TransactionType type, double timeout) {
    request.offerID = offerID;
    request.transactionType = type;
    request.telemetryContext = isLesson ? Context::TUTORIAL : Context::SUMMON;
    CommsManager::Instance().Request(
        std::move(request), {.shield = isLesson ? TapShieldType::Invisible : TapShieldType::Show, .timeout = timeout},
        Bound(this, [this, quantity](ResponseResult result, QxStore_PurchaseOfferResponse* response) {
          OnAnswer(response, result == ResponseResult::CANCELLED, quantity);
        }));
  };
  if (isLesson) {
    send(QxStore_TutorialPurchaseOfferRequest(), QxItem_TransactionType::TutorialSummon, 10);
  } else if (quantity > 1) {
    QxStore_MultiPurchaseOfferRequest request;
    request.purchaseCount = quantity;
    send(std::move(request), QxItem_TransactionType::MultiSummon, 20);
  } else {
    send(QxStore_PurchaseOfferRequest(), QxItem_TransactionType::Summon, 10);
  }
}

void SummonScreenBase::OnAnswer(const QxStore_PurchaseOfferResponse* response, bool isCancelled,
                                std::int32_t quantity) {
  isAsking_ = false;
  const bool isLesson = !tutorialFakeSummonHeroID.empty();
  const std::function<void()> goOn = Bound(this, [this] {
    SetBusy(false);
    ShowCounts();
    SetSummonButtonVisibility();
  });
  if (response) LocalPlayer().Get<StoreManager>().HandleStoreOffersUpdatedMessage(response->updatedOffersMessage);
  if (response && response->success) {
    const auto came =
        static_cast<std::int32_t>(response->rewards.heroRewards.size() + response->rewards.equipmentRewards.size() +
                                  response->rewards.jewelRewards.size());
    Logger::Log("summon quantity request " + std::to_string(quantity) + "  response " + std::to_string(came));
    if (came != quantity && !isLesson)
      Logger::Error("summon quantity mismatch", Logger::LocalAndRemote,
                    {{"requestQuantity", std::to_string(quantity)}, {"responseQuantty", std::to_string(came)}});
    if (came > 0 || isLesson)
      return Reveal(*response, Bound(this, [this, goOn, gifts = response->rewards.currencyAwarded] {
        const std::string points[] = {"conquest_points"};
        if (auto* texts = FloatyTextManagerReward::Instance()) texts->factoryCurrency(gifts, points);
        goOn();
        SafeSetActive(okButton_, true);
        Run(ShowTriggeredOffer());
      }));
  }
  heldOffers_.reset();
  goOn();
  PlayEffect("summon_reset");
  if (isCancelled) return TellPlayer("connection_lost_title", WhereToLook());  // the login restores the connection
  if (!response || isLesson)
    return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog(isLesson ? "errormessage_serverfailedrespond" : "",
                                                                     true);
  TellPlayer("error", response->success ? "label_error" : response->failReasonStr);
}

engine::Routine SummonScreenBase::ShowTriggeredOffer() {
  heldOffers_.reset();
  // Let the player see the result first.
  co_await engine::Seconds(GameData::Current().gameDefs.GetOr("summon_contextual_offer_delay_seconds", 2.0f));
  if (isBusy_) co_return;  // wait until the next summon is over
  const auto triggered = std::exchange(triggeredOffers_, {});
  if (!BuildConfig::GetBoolConfigValue("ENABLE_SUMMON_OFFERS")) co_return;
  const QxStore_ContextualOffer* best = nullptr;
  for (const std::string& id : triggered) {
    const QxStore_ContextualOffer* offer = LocalPlayer().Get<StoreManager>().GetContextualOfferByID(id);
    if (offer && (!best || offer->displayPriority > best->displayPriority)) best = offer;
  }
  if (best) LocalPlayer().Get<ContextualOffers>().HandleContextualOffer(best->contextualOfferID);
}

}  // namespace corvane
