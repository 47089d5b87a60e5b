#include "features/profile/AccountLevelUpDialogController.h"

#include "account/AccountCurrencyData.h"
#include "account/events.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/quests/QuestConvoDialogController.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"
#include "protocol/account.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void AccountLevelUpDialogController::Bind(engine::Binding& bind) {
  using enum engine::Need;
  ScreenDialogController::Bind(bind);
  bind("TitleText", TitleText_);
  bind("NewLevelText", NewLevelText_);
  bind("BonusesText", BonusesText_);
  bind("airshipRewardItem", airshipRewardItem_, Optional);
  bind("airshipRewardText", airshipRewardText_, Optional);
  bind("otherRewardItem", otherRewardItem_, Optional);
  bind("rewardItemText", rewardItemText_, Optional);
  bind("rewardedItemImage", rewardedItemImage_, Optional);
}

void AccountLevelUpDialogController::DialogDidConfirm() {
  ScreenDialogController::DialogDidConfirm();
  const std::string talk = std::exchange(postScreenQuestConvoKey_, {});
  if (!talk.empty()) QuestConvoDialogController::ShowNPCConvo(talk);
}

void AccountLevelUpDialogController::Init(const QxAccount_AccountLevelUpMessage& levelUp) {
  EventManager::Fire(AccountLevelUpMessage(levelUp.newLevel));
  const GameData& data = GameData::Current();
  NullSafeSetTextFromLocOverride(TitleText_, "account_level_up");
  NullSafeSetTextFromLoc(NewLevelText_, "account_level_up_new_level", {levelUp.newLevel});
  const auto row = static_cast<std::size_t>(std::max(levelUp.newLevel, 1) - 1);
  std::string bonuses;
  if (row < data.accountData.Size())
    for (const std::string& bonus : PlayerAccountBonusesFromString(data.accountData[row].GetOr("perks", "")))
      bonuses += (bonuses.empty() ? "" : ", ") + bonus;
  NullSafeSetText(BonusesText_, bonuses);
  SafeSetActive(airshipRewardItem_, levelUp.addedAirships > 0);
  NullSafeSetTextFromLoc(airshipRewardText_, "account_level_up_new_airship", {levelUp.addedAirships});

  const QxItem_ItemDefinition& item = levelUp.addedItems;
  const CurrencyData* currency = item.quantity > 0 ? data.currencyData.Find(item.currencyKey) : nullptr;
  SafeSetActive(otherRewardItem_, currency != nullptr);
  if (!currency) return;
  NullSafeSetTextFromLoc(rewardItemText_, "account_level_up_new_items",
                         {Localized(currency->TitleSingularKey), item.quantity});
  SafeSetSpriteAsync(rewardedItemImage_, "atlas-items",
                     AccountCurrencyData::GetIconSpritePathForCurrencyKey(item.currencyKey));
}

}  // namespace corvane
