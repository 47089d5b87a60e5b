/*
 * Shows a mark while the balance of a currency is at or above its maximum. The mark is copied from
 * a template once and then switched on or off when the object is enabled or a currency update
 * arrives.
 */
#include "ui/currency/CurrencyFullIndicator.h"

#include "account/ClientAccountData.h"
#include "foundation/Logger.h"

namespace corvane {

void CurrencyFullIndicator::Bind(engine::Binding& bind) {
  bind.Value("currencyType", currencyType_);
  bind("fullIndicatorTemplate", fullIndicatorTemplate_);
  bind.Value("offset", offset_, {0, 120});
}

void CurrencyFullIndicator::OnCreated() {
  indicator_ = &fullIndicatorTemplate_.Copy(&Object()).Object();
  indicator_->SetPosition(offset_);
  indicator_->SetLayer(Object().Layer(), true);
  Listen<AccountCurrencyData::Updated>([this](const auto&) {
    // Updates are skipped while the object is disabled, because OnEnabled refreshes it anyway.
    if (ActiveAndEnabled()) Refresh();
  });
}

void CurrencyFullIndicator::Refresh() {
  if (!Session::Current().HasLocalPlayer()) return;
  const std::int32_t max = LocalPlayer().GetMaxForCurrency(currencyType_);
  // Without the check for a positive maximum, a balance of 0 with a maximum of 0 would count as
  // full.
  indicator_->SetActive(unlocked_ && max > 0 && LocalPlayer().currency.getCurrency(currencyType_) >= max);
  if (!unlocked_ || max > 0) return;
  LogData data{{"currency", currencyType_}, {"object", Object().Name()}};
  if (Object().Parent()) data.emplace_back("parent", Object().Parent()->Name());
  Logger::Warning("currency for full indicator does not tick", Logger::LocalAndRemote, data);
}

}  // namespace corvane
