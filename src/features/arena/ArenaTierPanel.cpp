#include "features/arena/ArenaTierPanel.h"

#include "account/AccountCurrencyData.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "assets/SpriteLoaderManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "features/rewards/ItemRewardDialog.h"
#include "features/store/OfferPurchase.h"
#include "features/store/StoreManager.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "gamedata/Lookups.h"
#include "net/CommsManager.h"
#include "protocol/pvp.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

/// Returns the progress from 0 to 1. An empty range counts as complete.
float Part(std::int64_t gone, std::int64_t whole) {
  return whole < 1 ? 1 : std::clamp(static_cast<float>(gone) / static_cast<float>(whole), 0.0f, 1.0f);
}

/// Updates the player's trophies in the shared cache, which lists of players use.
void TellOwnSummary(std::int64_t trophies) {
  const auto* known = GlobalDataCache::getPlayerData(LocalPlayer().KesplayerGukey().ToString());
  if (!known || known->trophyCount == trophies) return;
  QxAccount_PlayerSummary own = *known;
  own.trophyCount = static_cast<std::int32_t>(trophies);
  GlobalDataCache::addPlayerSummary(std::move(own));
}

/// Returns the trade of blades at the player's rank, or null.
const QxStore_OfferItem* TradeOfBlades() {
  const std::string id = ArenaTierForTrophyCount(LocalPlayer().currency.getCurrency("trophy")).GetOr("bountyOffer", "");
  const auto* offer = LocalPlayer().Get<StoreManager>().GetStoreOfferForOfferID(id, true);
  return offer && !offer->price.currencyPairs.empty() ? offer : nullptr;
}

}  // namespace

void ArenaTierPanel::Bind(engine::Binding& bind) {
  using enum engine::Need;
  bind("rankImage", rankImage_, Optional);
  bind("rankNameText", rankNameText_);
  bind("trophyText", trophyText_, Optional);
  bind("rankProgress", rankProgress_);
  bind("nextRankText", nextRankText_, Optional);
  bind("bladesContainer", bladesContainer_, Optional);
  bind("bladesProgress", bladesProgress_);
  bind("bladesText", bladesText_, Optional);
  bind("turnInButton", turnInButton_);
}

void ArenaTierPanel::OnCreated() {
  turnInButton_->onClick.Add([] { AskToTurnIn(); });
  Listen<AccountCurrencyData::Updated>([this](const auto&) { Refresh(); });
  Listen<StoreManager::Updated>([this](const auto&) { Refresh(); });
}

void ArenaTierPanel::Refresh() {
  refreshRank();
  refreshBladesAndTokens();
}

void ArenaTierPanel::refreshRank() {
  const std::int64_t trophies = LocalPlayer().currency.getCurrency("trophy");
  TellOwnSummary(trophies);
  const Row tier = ArenaTierForTrophyCount(trophies), next = NextArenaTierForTrophyCount(trophies);
  SafeSetSpriteAsync(rankImage_, "atlas-arena-dynamic", tier.GetOr("tierImage", ""));
  NullSafeSetTextFromLoc(rankNameText_, tier.GetOr("tierNameID", ""));
  NullSafeSetTextFromLoc(trophyText_, "arena_trophies", {trophies});
  if (!next) {
    rankProgress_->SetValue(1);
    return NullSafeSetTextFromLoc(nextRankText_, "arena_next_rank_max");
  }
  const std::int32_t from = std::max(tier.GetOr("minTrophyCount", 0), 0), to = next.GetOr("minTrophyCount", 0);
  rankProgress_->SetValue(Part(trophies - from, to - from));
  NullSafeSetTextFromLoc(nextRankText_, "arena_next_rank_at", {to});
}

void ArenaTierPanel::refreshBladesAndTokens() {
  const auto* offer = TradeOfBlades();
  SafeSetActive(bladesContainer_, offer != nullptr);
  turnInButton_->SetInteractable(false);
  if (!offer) return;
  const QxCurrency_Pair& price = offer->price.currencyPairs.front();
  const std::int64_t held = LocalPlayer().currency.getCurrency(price.currencyKey);
  bladesProgress_->SetValue(Part(held, price.currencyAmount));
  NullSafeSetTextFromLoc(bladesText_, "arena_reward_value_with_max", {held, price.currencyAmount});
  turnInButton_->SetInteractable(held >= price.currencyAmount);
}

/// Shows the reward, which is better at higher ranks.
void ArenaTierPanel::AskToTurnIn() {
  const auto* offer = TradeOfBlades();
  if (!offer) return;
  QxStore_OfferItem shown = *offer;
  const bool isHighestRank = !NextArenaTierForTrophyCount(LocalPlayer().currency.getCurrency("trophy"));
  shown.displayID = isHighestRank ? "arena_turn_in" : "arena_turn_in_hint";
  DisplayConfirmOfferDialogWithOfferAndName(shown, "StoreEquipmentPurchaseConfirm",
                                            {.onConfirmed = [id = offer->offerID] {
                                              const auto* now = TradeOfBlades();
                                              // The player's rank can change meanwhile.
                                              now && now->offerID != id ? AskToTurnIn() : TurnInBlades();
                                            }});
}

void ArenaTierPanel::TurnInBlades() {
  CommsManager::Instance().Request(QxPVP_BladeTurninRequest(), {}, [](ResponseResult result, const auto* response) {
    if (result == ResponseResult::CANCELLED) return;
    if (!response) return CorvaneDialogPresenter::PresentBasicConnectionErrorDialog("errormessage_serverfailedrespond");
    if (!response->success) return TellPlayer("error", response->failReasonStr);
    ScreenDirector::Director().PushDialogWithKey(
        "ItemRewardDialog", [rewards = response->rewards](ItemRewardDialog& dialog) {
          dialog.onConfirmed = [] { ScreenDirector::Director().PopAllDialogs(); };
          dialog.show(rewards, ItemRewardDialogStyle::Voucher);
        });
  });
}

}  // namespace corvane
