/*
 * Shows the time until a refilling currency gains its next unit, and lets the player switch
 * between that timer and the balance. Once enabled, the timer rewrites its text every second from
 * the last tick in the account data. When a tick is overdue it asks the server to verify the
 * balance, and repeats this at most once a minute while the tick stays overdue. The toggle hands
 * its currency key to both controls and switches their containers, but only for currencies with a
 * maximum above zero.
 */
#include "ui/currency/CurrencyTimer.h"

#include "account/ClientAccountData.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Text.h"
#include "foundation/LocalizationService.h"
#include "foundation/Numbers.h"
#include "foundation/TimeTools.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/currency.h"
#include "ui/currency/CurrencyTextControl.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

// How late a tick may be before the timer asks the server.
constexpr double SECONDS_TIL_MANUAL_UPDATE = 5;
constexpr double SECONDS_TIL_NEXT_UPDATE = 60;

// A currency counts as refilling if its maximum is above 0. The test for a local player comes
// first because both LocalPlayer here and TimeLeft, which Show calls only after this check, need
// one.
bool Refills(const std::string& currency) {
  return !currency.empty() && Session::Current().HasLocalPlayer() && LocalPlayer().GetMaxForCurrency(currency) > 0;
}

}  // namespace

void CurrencyTimer::Bind(engine::Binding& bind) {
  bind("textControl", textControl_);
  bind.Value("localizationStringID", localizationStringID_);
  bind.Value("currencyType", currencyType_);
}

void CurrencyTimer::OnEnabled() { Run(Count()); }

void CurrencyTimer::SetCurrencyType(std::string key) {
  currencyType_ = std::move(key);
  // Shown at once, because Count may take up to a second to come round to the new key.
  Show();
}

engine::Routine CurrencyTimer::Count() {
  for (;;) {
    Show();
    co_await engine::RealSeconds(1);
  }
}

void CurrencyTimer::Show() { NullSafeSetText(textControl_, Refills(currencyType_) ? TimeLeft() : ""); }

std::string CurrencyTimer::TimeLeft() {
  auto& texts = Services::Get<LocalizationService>();
  const ClientAccountData& player = LocalPlayer();
  const double tick = player.SecondsPerCurrencyTick(currencyType_);
  // A full balance has nothing to count down to. Leaving here for a tick length of 0 also keeps
  // the division by tick below valid.
  if (tick <= 0 || player.currency.getCurrency(currencyType_) >= player.GetMaxForCurrency(currencyType_))
    return texts.GetLocalizedString("currency_energy_maxed");

  const DateTime now = ClientTime::CurrentTime();
  const double elapsed = (now - player.GetLastCurrencyTick(currencyType_)).TotalSeconds();
  // With a tick of 300 seconds, the server is asked once more than 305 have passed since the last
  // one. As soon as a tick is within that limit again, the waiting time is cleared, so the next
  // late tick is reported without delay.
  if (elapsed > tick + SECONDS_TIL_MANUAL_UPDATE)
    AskServer(now);
  else
    nextUpdateTime_ = {};
  const std::string left = TimeTools::GetPrettyStringForSeconds(std::fmod(tick - elapsed, tick) + 1);
  return localizationStringID_.empty() ? left : texts.GetLocalizedString(localizationStringID_, {left});
}

void CurrencyTimer::AskServer(DateTime now) {
  // Without a connection nextUpdateTime_ is not moved, so the first call after reconnecting can
  // send the request.
  if (now < nextUpdateTime_ || !CommsManager::Instance().IsConnected()) return;
  nextUpdateTime_ = now + TimeSpan::FromSeconds(SECONDS_TIL_NEXT_UPDATE);
  QxCurrency_VerifyCurrencyRequest request;
  request.currenyKey = currencyType_;
  request.amount = TruncateToInt32(static_cast<double>(LocalPlayer().currency.getCurrency(currencyType_)));
  request.lastCurrencyTickDate = LocalPlayer().GetLastCurrencyTick(currencyType_);
  CommsManager::Instance().SendServerMessage(std::move(request));
}

void CurrencyTimerToggle::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind.Value("currencyType", currencyType_);
  bind("timer", timer_, Optional);
  // The containers are required because they are used without a null check, while the optional
  // timer and text are tested first.
  bind("timerContainer", timerContainer_);
  bind("textControl", textControl_, Optional);
  bind("textControlContainer", textControlContainer_);
  bind.Value("saveToggleState", saveToggleState_);
  bind.Value("hideTextControlOnToggle", hideTextControlOnToggle_);
  bind.Action(
      "OnToggleShow", [this] { OnToggleShow(); }, Optional);
}

void CurrencyTimerToggle::OnCreated() { OnInitState(); }

void CurrencyTimerToggle::SetCurrencyType(std::string key) {
  currencyType_ = std::move(key);
  if (timer_) timer_->SetCurrencyType(currencyType_);
  if (textControl_) textControl_->SetCurrencyType(currencyType_);
  isTimed_ = Refills(currencyType_);
  // For a refilling currency the containers stay as they are until OnInitState or a toggle sets
  // them.
  if (isTimed_) return;
  timerContainer_->SetActive(false);
  textControlContainer_->SetActive(true);
}

void CurrencyTimerToggle::OnInitState() {
  // Has to run before the saved choice is read, because the name of the preference contains the
  // key and SetTimerState ignores calls until isTimed_ is set.
  SetCurrencyType(currencyType_);
  if (saveToggleState_) SetTimerState(engine::Preferences::GetInt(Preference()) == 1);
}

void CurrencyTimerToggle::SetTimerState(bool shown) {
  if (!isTimed_) return;
  timerContainer_->SetActive(shown);
  // Without this option the balance stays visible beside the timer.
  if (hideTextControlOnToggle_) textControlContainer_->SetActive(!shown);
}

void CurrencyTimerToggle::OnToggleShow() {
  if (!isTimed_) return;
  // The container's own active flag is the state, so no second copy has to be kept in step.
  const bool shown = !timerContainer_->ActiveSelf();
  SetTimerState(shown);
  if (saveToggleState_) engine::Preferences::SetInt(Preference(), shown ? 1 : 0);
}

}  // namespace corvane
