#include "features/coop/CoopAllies.h"

#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "battle/units/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/coop/CoopGame.h"
#include "features/store/StorePresenter.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "protocol/account.h"
#include "protocol/hero.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

std::int32_t Tunable(const char* name, std::int32_t otherwise) {
  return GameData::Current().gameDefs.GetOr(name, otherwise);
}

std::int32_t MostUses() { return Tunable("async_coop_ally_uses", 10); }

/// Returns when all uses are reset for free: when the dungeon closes, or on Monday.
DateTime NextRefresh() {
  const DateTime now = ClientTime::CurrentTime();
  const auto dungeon = CoopRegion::TryGetCurrentCoopDungeonData();
  const DateTime closes = dungeon ? GetCurrentTimespanEnd(now, dungeon->GetCurrentTimespanKey()) : Never;
  return closes != Never ? closes : TimeTools::GetNextDateForDayOfWeek(now, DayOfWeek::Monday, 0);
}

}  // namespace

// --- cells ---

void CoopAllyTeamCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("playerNameTMP", playerNameTMP_);
  bind("floorCompleteTMP", floorCompleteTMP_);
  bind("usesLeftTMP", usesLeftTMP_);
  bind("heroContainers", heroContainers_, engine::Need::Required, 5);
}

void CoopAllyTeamCell::SetAlly(const QxCoop_Ally& ally) {
  owner_ = ally.team.ownerGukey;
  const bool isFree = CoopAllies::UsesLeft(ally) > 0;
  Button().SetInteractable(isFree);
  for (std::size_t i = 0; i < heroContainers_.size(); ++i) {
    const auto& heroes = ally.team.heroes;
    heroContainers_[i]->setCharacter(i < heroes.size() ? GlobalDataCache::CharacterOf(heroes[i]) : nullptr);
    heroContainers_[i]->setEnabled(isFree);
  }
  NullSafeSetTextFromLoc(floorCompleteTMP_, "label_coop_ally_floor_complete", {ally.maxFloor + 1});
  NullSafeSetTextFromLoc(usesLeftTMP_, "label_coop_ally_uses", {ally.uses, MostUses()});
  NullSafeSetText(playerNameTMP_, "");
  GlobalDataCache::getPlayerData({owner_.ToString()},
                                 Bound(this,
                                       [this, owner = owner_](bool success, const auto& players) {
                                         if (success && owner == owner_ && players.front())
                                           NullSafeSetText(playerNameTMP_, AsTyped(players.front()->accountName));
                                       }),
                                 TapShieldType::None);
}

// --- list ---

void CoopAllies::Bind(engine::Binding& bind) {
  bind.List("alliesListController", alliesListController_).Cells<CoopAllyTeamCell>(this);
  bind("usesRefreshLabel", usesRefreshLabel_);
  bind("resetUsesButton", resetUsesButton_);
  bind("resetUsesButtonLabel", resetUsesButtonLabel_, engine::Need::Optional);
}

void CoopAllies::OnCreated() {
  resetUsesButton_->onClick.Add([this] { ResetAllyUses(); });
  resetUsesButton_->SetInteractable(AnyUsed());  // allies may have been loaded before
  Keep(CommsManager::Instance().AddServerMessageListener<QxCoop_ResetAllyUsesMessage>(
      [this](const auto& message) { setAllies(message.allies); }));
}

void CoopAllies::OnEnabled() {
  if (isRefused_) LoadAllies();
  Run(CountDown());
}

engine::Routine CoopAllies::CountDown() {
  constexpr double interval = 0.7;
  while (true) {
    if (std::exchange(isAnswerLost_, false)) LoadAllies();
    const double left = (NextRefresh() - ClientTime::CurrentTime()).TotalSeconds();
    NullSafeSetTextFromLoc(usesRefreshLabel_, "label_coop_refresh_timer", {TimeTools::GetPrettyStringForSeconds(left)});
    co_await engine::RealSeconds(interval);
  }
}

bool CoopAllies::AnyUsed() const {
  return std::ranges::any_of(Items(), [](const QxCoop_Ally& ally) { return ally.uses > 0; });
}

std::int32_t CoopAllies::UsesLeft(const QxCoop_Ally& ally) { return std::max(MostUses() - ally.uses, 0); }

const QxCoop_Ally* CoopAllies::selectedAlly() const {
  const auto ally =
      std::ranges::find_if(Items(), [this](const QxCoop_Ally& its) { return its.team.ownerGukey == selected_; });
  return ally == Items().end() || selected_.IsEmpty() ? nullptr : &*ally;
}

void CoopAllies::Selected(const QxCoop_Ally& ally) {
  if (UsesLeft(ally) < 1) return;
  selected_ = ally.team.ownerGukey;
  onChanged();
}

template <class Request>
void CoopAllies::Ask(const RequestOptions& options) {
  CoopGame::Ask(Request(), options, Bound(this, [this](const auto* response) {
                  isAnswerLost_ = !response;
                  isRefused_ = response && !response->success;
                  if (!response) return;
                  if (response->success) return setAllies(response->allies);
                  Logger::Error("CoopTask got a failed QxCoop_ResetAllyUsesResponse: " + response->failReasonStr);
                  TellPlayer("refusal_title", response->failReasonStr);
                }));
}

void CoopAllies::LoadAllies() { Ask<QxCoop_GetAsyncCoopAlliesRequest>({.isRepeated = true}); }

void CoopAllies::setAllies(std::vector<QxCoop_Ally> allies) {
  RefreshItems(*alliesListController_, std::move(allies));
  if (const QxCoop_Ally* ally = selectedAlly(); !ally || UsesLeft(*ally) < 1) selected_ = {};
  resetUsesButton_->SetInteractable(AnyUsed());
  NullSafeSetTextFromLoc(resetUsesButtonLabel_, "label_coop_refresh_cost", {GetRefreshCost()});
  onChanged();
}

std::int32_t CoopAllies::GetRefreshCost() const {
  const auto used = std::ranges::count_if(Items(), [](const auto& ally) { return ally.uses >= 1; });
  const std::int64_t price = Tunable("async_coop_reset_allies_base_cost", 500) -
                             std::int64_t{Tunable("async_coop_reset_allies_cost_decrement", 10)} * used;
  return static_cast<std::int32_t>(std::max<std::int64_t>(price, Tunable("async_coop_reset_allies_min_cost", 100)));
}

void CoopAllies::ResetAllyUses() {
  const std::string gems = Localized(GameData::Current().currencyData["hard_currency"].TitlePluralKey);
  const auto reset = Bound(this, [this] {
    if (LocalPlayer().currency.getCurrency("hard_currency") < GetRefreshCost())
      PresentStoreContextualDialogForCurrencyID("hard_currency");
    else
      Ask<QxCoop_ResetAllyUsesRequest>({});
  });
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "label_coop_async_reset_allies_confirm_title",
       .message = Localized("label_coop_async_reset_allies_confirm_message", {GetRefreshCost(), gems}),
       .onConfirmed = reset,
       .showsCancelButton = true});
}

}  // namespace corvane
