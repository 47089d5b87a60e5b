#include "battleview/results/TreasureDialogController.h"

#include "account/items/ItemTexts.h"
#include "battle/units/Character.h"
#include "battleview/results/RewardDialogController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/rewards/RewardItems.h"
#include "foundation/Culture.h"
#include "foundation/Numbers.h"
#include "protocol/currency.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/currency/CurrencyItem.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void TreasureDialogController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("okButton", okButton_);
  bind("titleText", titleText_, Optional);
  bind("softCurrencyText", softCurrencyText_, Optional);
  bind("softCurrencyIconImage", softCurrencyIconImage_, Optional);
  bind("itemRewardPanelsContainer", itemRewardPanelsContainer_);
  bind("characterRewardPanelsContainer", characterRewardPanelsContainer_);
  bind("rewardItemPanel", rewardItemPanel_);
  bind("characterRewardPanel", characterRewardPanel_);
}

void TreasureDialogController::OnCreated() {
  ScreenDialogController::OnCreated();
  okButton_->onClick.Add([this] { DialogDidConfirm(); });
}

void TreasureDialogController::show(const QxReward_RewardDefinition& rewards, const std::string& title) {
  NullSafeSetText(titleText_, title);
  std::int64_t gold = 0;
  for (const QxCurrency_Pair& pair : rewards.currencyAwarded)
    if (pair.currencyKey == "soft_currency")
      gold = SaturatingAdd(gold, pair.currencyAmount);
    else if (pair.currencyAmount > 0)
      addReward(std::make_shared<CurrencyItem>(pair));
  const std::string coin = softCurrencyIconImage_ ? "" : CurrencySprite("soft_currency");
  NullSafeSetText(softCurrencyText_, gold < 1 ? "" : coin + Culture::Current().Format("{0:N0}", {gold}));
  SafeSetActive(softCurrencyIconImage_, gold > 0);
  for (auto& item : RewardedItems(rewards)) addReward(std::move(item));

  const auto heroes = TaughtHeroes(rewards);
  characterRewardPanelsContainer_->SetActive(!heroes.empty());
  for (const auto& hero : heroes) {
    RewardWindowCharacterPanel& panel = characterRewardPanel_.Copy(characterRewardPanelsContainer_.Get());
    panel.Object().SetActive(true);
    panel.setCharacter(hero, rewards, true, false);
  }
}

void TreasureDialogController::addReward(std::shared_ptr<InventoryItem> item) {
  RewardItemPanel& panel = rewardItemPanel_.Copy(itemRewardPanelsContainer_.Get());
  panel.Object().SetActive(true);
  panel.setItem(std::move(item), true);
  rewardItemPanels_.emplace_back(&panel);
}

void TreasureDialogController::DialogDidConfirm() {
  SellMarkedItems(rewardItemPanels_);
  ScreenDialogController::DialogDidConfirm();
}

}  // namespace corvane
