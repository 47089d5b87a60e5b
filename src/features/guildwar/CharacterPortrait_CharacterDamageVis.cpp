#include "features/guildwar/CharacterPortrait_CharacterDamageVis.h"

#include "account/ClientAccountData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarReply.h"
#include "features/guildwar/events.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

void CharacterPortrait_CharacterDamageVis::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("fallen", fallen_, Optional);
  bind("deathTimer", deathTimer_);
  bind("reviveButton", reviveButton_, Optional);
}

void CharacterPortrait_CharacterDamageVis::OnCreated() {
  if (reviveButton_) reviveButton_->onClick.Add([this] { OnReviveCharacter(); });
}

void CharacterPortrait_CharacterDamageVis::SetDamageData(CharacterPortraitContainer& portrait,
                                                         const QxGuildWar2_CharacterDamageData& damage) {
  portrait_ = &portrait;
  damage_ = damage;
  RefreshHealth();
}

void CharacterPortrait_CharacterDamageVis::RefreshHealth() {
  countdown_.Stop();
  const bool isShown = portrait_ && portrait_->GetCharacter();
  const float health = GuildWar2Data::HealthFraction(damage_);
  const bool hasFallen = isShown && health <= 0;
  SafeSetActive(fallen_, hasFallen);
  SafeSetActive(deathTimer_, hasFallen);
  SafeSetActive(reviveButton_, hasFallen && LocalPlayer().checkHeroIDExists(damage_.characterID));
  if (isShown) portrait_->SetCharacterHealthFraction(health, true);
  if (hasFallen) countdown_ = Run(CountDown());
}

engine::Routine CharacterPortrait_CharacterDamageVis::CountDown() {
  while (damage_.respawnDate >= ClientTime::CurrentTime()) {  // while `HealthFraction` counts the hero as fallen
    NullSafeSetText(deathTimer_, TimeTools::GetPrettyStringForTime(damage_.respawnDate - ClientTime::CurrentTime()));
    co_await engine::Seconds(1);
  }
  RefreshHealth();
  EventManager::Fire(QxGuildWar2CharacterDamageUpdatedMessage());  // the hero can be chosen again
}

/// The server then sends the hero's new health.
void CharacterPortrait_CharacterDamageVis::OnReviveCharacter() const {
  const std::int32_t price = GameData::Current().gameDefs.GetOr("guildwar2_revive_gem_cost", 50);
  const auto send = [id = damage_.characterID, price] {
    constexpr const char* gems = "hard_currency";
    if (LocalPlayer().currency.getCurrency(gems) < price) return void(PresentStoreContextualDialogForCurrencyID(gems));
    QxGuildWar2_ReviveCharacterRequest request;
    request.characterID = id;
    CommsManager::Instance().Request(std::move(request), {}, [](ResponseResult, const auto* response) {
      if (IsGranted(response, "Guild War 2 return revive failed"))
        TellPlayer("success", "guildWar2_char_revive_success");
    });
  };
  BasicDialogPresenter::PresentDefaultBasicDialog({.title = "guildWar2_confirm_revive_title",
                                                   .message = Localized("guildWar2_confirm_revive_text", {price}),
                                                   .onConfirmed = send,
                                                   .showsCancelButton = true});
}

}  // namespace corvane
