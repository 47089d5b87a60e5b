#include "features/corvaneraids/CorvaneRaidBountySelectScrollViewContentCell.h"

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "features/corvaneraids/BountyPanels.h"
#include "features/corvaneraids/CorvaneRaidManager.h"
#include "features/corvaneraids/RaidRules.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "foundation/TextTools.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "gamedata/RaidLookups.h"
#include "net/ClientTime.h"
#include "protocol/EnumNames.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitKinds.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/texts/TextLabelExtensions.h"
#include "ui/texts/ToolTipXController.h"
#include "ui/texts/UpdatingTimerText.h"

namespace corvane {

using engine::Need;

void CorvaneRaidBountySelectScrollViewContentCell::Bind(engine::Binding& bind) {
  ScrollViewContentCell::Bind(bind);
  bind("rarityPicker", rarityPicker_);
  bind("bountyUI", bountyUI_);
  bind("emptySlot", emptySlot_);
  bind("filledSlot", filledSlot_, Need::Optional);
  bind("playerTeam", playerTeam_, Need::Optional);
  bind("playerContainers", playerContainers_, Need::Required, 5);
  bind("goButton", goButton_);
  bind("speedUpButton", speedUpButton_);
  bind("claimButton", claimButton_);
  bind("returnMaxText", returnMaxText_);
  bind("returnText", returnText_);
}

void CorvaneRaidBountySelectScrollViewContentCell::OnCreated() {
  ScrollViewContentCell::OnCreated();
  SetSelectable(false);
  goButton_->onClick.Add([this] { onBountySelect_(bounty_); });
  speedUpButton_->onClick.Add([this] { OnSpeedUpClick(); });
  claimButton_->onClick.Add([this] { OnSpeedUpClick(); });
}

void CorvaneRaidBountySelectScrollViewContentCell::SetDefaultState() {
  returnText_->Object().GetOrAdd<UpdatingTimerText>().StopCountdown();
  speedUpButton_->Object().GetOrAdd<UpdatingTimerText>().StopCountdown();
  for (const auto& button : {goButton_, speedUpButton_, claimButton_}) SafeSetActive(button, false);
  for (const auto& text : {returnMaxText_, returnText_}) SafeSetActive(text, false);
  SafeSetActive(playerTeam_, false);
  SafeSetActive(emptySlot_, false);
  SafeSetActive(filledSlot_, true);
}

void CorvaneRaidBountySelectScrollViewContentCell::SetEmpty() {
  SetDefaultState();
  bountyUI_->Uninit();
  SafeSetActive(emptySlot_, true);
  SafeSetActive(filledSlot_, false);
}

void CorvaneRaidBountySelectScrollViewContentCell::Init(
    const QxItem_RaidBountyItem& bounty, bool isBossCurrent,
    std::function<void(const QxItem_RaidBountyItem&)> onBountySelect) {
  SetDefaultState();
  bounty_ = bounty;
  onBountySelect_ = std::move(onBountySelect);
  rarityPicker_->Switch(bounty.quality);
  bountyUI_->Init(bounty.constraints);
  SafeSetActive(returnMaxText_, true);
  NullSafeSetTextFromLoc(
      returnMaxText_, "corvane_raid_bounty_cooldown_max",
      {TimeTools::GetPrettyStringForTime(TimeSpan::FromMinutes(GetCooldownForBountyQuality(bounty.quality)))});
  SafeSetActive(goButton_, true);
  goButton_->SetInteractable(isBossCurrent);
}

void CorvaneRaidBountySelectScrollViewContentCell::Init(const QxCorvaneRaid_RaidTask& task, bool isBossCurrent) {
  SetDefaultState();
  task_ = task;
  rarityPicker_->Switch(task.request.bounty.quality);
  bountyUI_->Uninit();
  SafeSetActive(playerTeam_, true);
  const std::vector<QxGukey>& heroes = task.request.characterIDs;
  for (std::size_t i = 0; i < playerContainers_.size(); ++i) {
    SafeSetActive(playerContainers_[i], i < heroes.size());
    if (i < heroes.size()) playerContainers_[i]->setCharacter(LocalPlayer().getHeroByID(heroes[i]));
  }
  speedUpButton_->SetInteractable(isBossCurrent);
  const bool isDone = task.artificiallyDone || ClientTime::CurrentTime() >= task.endDate;
  ShowDone(isDone);
  if (!isDone) ShowReturn();
}

void CorvaneRaidBountySelectScrollViewContentCell::ShowReturn() {
  returnText_->Object().GetOrAdd<UpdatingTimerText>().Init(returnText_, task_.endDate, "corvane_raid_bounty_cooldown",
                                                           [this] { ShowDone(true); });
  speedUpButton_->Object().GetOrAdd<UpdatingTimerText>().SetCustom(
      GetTextLabel(speedUpButton_), task_.endDate,
      {.locKey = "worldmap_speedup_price_text",
       .locKeyAtZero = "worldmap_free_speedup_price_text",
       .ticksPerSecond = 1,
       .del = [](TimeSpan left) { return GetSpeedUpCostForTimeRemaining(GameData::Current(), left); }});
}

void CorvaneRaidBountySelectScrollViewContentCell::ShowDone(bool done) {
  SafeSetActive(claimButton_, done);
  SafeSetActive(speedUpButton_, !done);
}

void CorvaneRaidBountySelectScrollViewContentCell::OnSpeedUpClick() {
  const auto clear = [task = task_] { LocalPlayer().Get<CorvaneRaidManager>().ClearTask(task); };
  constexpr const char* gems = "hard_currency";
  const std::int32_t price = GetSpeedUpCost(task_);
  if (price <= 0) return clear();
  if (LocalPlayer().currency.getCurrency(gems) < price) return void(PresentStoreContextualDialogForCurrencyID(gems));
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "worldmap_confirm_purchase_speedup_title",
       .message = Localized("worldmap_confirm_purchase_speedup_message",
                            {price, Localized(GameData::Current().currencyData[gems].TitlePluralKey)}),
       .onConfirmed = clear,
       .showsCancelButton = true});
}

// --- warrants ---

void CorvaneRaidBountySummonScrollViewContentCell::Bind(engine::Binding& bind) {
  bind.Value("quality", quality_, QxCorvaneRaid_BountyCoreQuality::Free, QxCorvaneRaid_BountyCoreQuality_Names);
  bind("title", title_);
  bind("desc", desc_);
}

void CorvaneRaidBountySummonScrollViewContentCell::OnEnabled() {
  const std::string key = "corvane_raid_bountyCoreQuality_" + LowerCase(convertToString(quality_));
  NullSafeSetTextFromLoc(title_, key + "_title");
  NullSafeSetTextFromLoc(desc_, key + "_desc");
  if (quality_ == QxCorvaneRaid_BountyCoreQuality::Free) Run(CountDown());
}

engine::Routine CorvaneRaidBountySummonScrollViewContentCell::CountDown() {
  for (DateTime next = ClientTime::NextRolloverTime();;) {
    if (ClientTime::CurrentTime() >= next) {
      next = ClientTime::NextRolloverTime();
      LocalPlayer().Get<CorvaneRaidManager>().RequestState();  // the server then grants the free warrant
    }
    NullSafeSetTextFromLoc(desc_, "corvane_raid_bountyCoreQuality_free_next_time",
                           {TimeTools::GetPrettyStringForTime(ClientTime::TimeTillNextRollover())});
    co_await engine::RealSeconds(1);
  }
}

}  // namespace corvane
