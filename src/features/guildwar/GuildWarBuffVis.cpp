#include "features/guildwar/GuildWarBuffVis.h"

#include "account/ClientAccountData.h"
#include "account/PerkManager.h"
#include "engine/ui/Text.h"
#include "features/guildwar/OwnGuild.h"
#include "features/guildwar/WarManager.h"
#include "features/guildwar/WarReply.h"
#include "features/guildwar/events.h"
#include "features/store/OfferTexts.h"
#include "features/store/StoreManager.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "foundation/TimeTools.h"
#include "net/CommsManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

constexpr double boostPercent = 20, boostSeconds = 3600;

const char* GetBoostIDForPerkType(QxAccount_PerkType type) {
  switch (type) {
    case QxAccount_PerkType::GuildWar_DefenseBoost:
      return "damagereduction";
    case QxAccount_PerkType::GuildWar_CritBoost:
      return "crit";
    case QxAccount_PerkType::GuildWar_SpeedBoost:
      return "speed";
    default:
      return "damage";
  }
}

/// The boost becomes active with the next state of the war.
void Buy(const std::string& boostID) {
  QxGuildWar_BuyBoosterRequest request;
  request.boostID = boostID;
  CommsManager::Instance().Request(std::move(request), {}, [boostID](ResponseResult, const auto* response) {
    if (!IsGranted(response, "GuildWarScreenController got a failed QxGuildWar_BuyBoosterResponse")) return;
    EventManager::Fire(GuildWarNews(GuildWarNews::Kind::BoostBought, boostID));
    TellPlayer("guildwar_boost_success_title", "guildwar_boost_success_title");
  });
}

void AskToBuy(const std::string& boostID) {
  const std::string offerID = "gw_boost_" + boostID;
  const QxStore_OfferItem* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(offerID);
  if (!offer) return;
  BasicDialogPresenter::PresentDefaultBasicCloseDialog(
      {.title = "guildwar_boost_confirm_title_" + boostID,
       .message = Localized("guildwar_boost_confirm_message_" + boostID,
                            {boostPercent, TimeTools::GetPrettyStringForSeconds(boostSeconds)}),
       .showsCancelButton = true,
       .confirmButtonTitle = GetCurrencyPriceStringForOffer(*offer)},
      [boostID, offerID](BasicDialogController& dialog) {
        dialog.DismissAutomatically = false;  // players without enough Starglass can buy some and then confirm again
        dialog.onCancelled = [] { ScreenDirector::Director().PopDialog(); };
        dialog.onConfirmed = [boostID, offerID] {
          if (!LocalPlayer().Get<StoreManager>().CanAffordStoreOffer(offerID))
            return void(PresentStoreContextualDialogForCurrencyID("hard_currency"));
          ScreenDirector::Director().PopDialog();
          Buy(boostID);
        };
      });
}

}  // namespace

void GuildWarBuffVis::Bind(engine::Binding& bind) {
  bind.Value("perkType", perkType, QxAccount_PerkType::GuildWar_DamageBoost, NamesOf(perkType));
  bind("timerText", timerText_);
  bind("button", button_);
  bind("undeadButton", undeadButton_);
  bind.Action("OnGuildWarBuyBoostClickedMessage", [this] { AskToBuy(GetBoostIDForPerkType(perkType)); });
}

void GuildWarBuffVis::OnStep() {
  const std::int64_t seconds = SecondsLeft();
  if (std::exchange(shownSeconds_, seconds) == seconds) return;
  SafeSetActive(button_, seconds <= 0);
  SafeSetActive(undeadButton_, seconds > 0);
  NullSafeSetText(timerText_,
                  seconds > 0 ? TimeTools::GetPrettyStringForSeconds(static_cast<double>(seconds)) : "00h00m");
}

std::int64_t GuildWarBuffVis::SecondsLeft() const {
  const auto& manager = LocalPlayer().Get<GuildWarManager>();
  const auto* guild = manager.HasGuildWarData() ? manager.guildWar()->getGuildInfo(OwnGuild()) : nullptr;
  if (!guild) return 0;
  for (const QxAccount_Perk& perk : guild->perks) {
    if (perk.perkType != perkType) continue;
    for (const QxAccount_PerkMod& mod : perk.mods)
      if (const auto left = PerkManager::GetPerkModExpirationInSeconds(mod); left > 0) return left;
  }
  return 0;
}

}  // namespace corvane
