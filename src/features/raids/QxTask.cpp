#include "features/raids/QxTask.h"

#include "account/ClientAccountData.h"
#include "account/items/Airship.h"
#include "battle/units/Character.h"
#include "features/store/StorePresenter.h"
#include "foundation/Localized.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "protocol/currency.h"
#include "protocol/hero.h"
#include "protocol/reward.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {
namespace {

/// Closes the question if the heroes return while it is open.
engine::Routine CloseWhenOver(BasicDialogController& question, QxTask::SpeedUpPrice price) {
  while (price()) co_await engine::RealSeconds(0.5);
  question.DialogDidCancel();
}

}  // namespace

bool QxTask::GetParticipantHeroes(std::vector<std::shared_ptr<Character>>& heroes) const {
  heroes.clear();
  std::size_t wanted = 0;
  for (const QxGukey& id : participantIDs_) {
    const bool isAirship = std::ranges::any_of(LocalPlayer().getAllAirships(),
                                               [&](const auto& airship) { return airship->uniqueID == id; });
    if (id == QxGukey() || isAirship) continue;
    ++wanted;
    if (!LocalPlayer().checkHeroIDExists(id)) continue;
    if (auto hero = LocalPlayer().getHeroByID(id, true)) heroes.push_back(std::move(hero));
  }
  return wanted == heroes.size();
}

std::vector<QxGukey> QxTask::ParticipantsWhoAreStillThere() const {
  std::vector<QxGukey> heroes = GetParticipants();
  std::erase_if(heroes, [](const QxGukey& id) { return !LocalPlayer().checkHeroIDExists(id); });
  return heroes;
}

void QxTask::OfferSpeedUp(const SpeedUpPrice& price, std::function<void()> buy, std::function<void(bool)> onDone) {
  const auto leave = [onDone] {
    if (onDone) onDone(false);
  };
  const auto cost = price();
  if (!cost) return leave();
  const CurrencyData* gems = GameData::Current().currencyData.Find("hard_currency");
  const auto pay = [offered = *cost, price, buy = std::move(buy), onDone, leave] {
    const auto cost = price();
    if (!cost) return leave();
    if (*cost > offered) return OfferSpeedUp(price, buy, onDone);  // a sale has ended
    if (LocalPlayer().currency.getCurrency("hard_currency") >= *cost) return buy();
    PresentStoreContextualDialogForCurrencyID("hard_currency");
    leave();
  };
  BasicDialogPresenter::PresentDefaultBasicDialog(
      {.title = "worldmap_confirm_purchase_speedup_title",
       .message = Localized("worldmap_confirm_purchase_speedup_message",
                            {*cost, gems ? Localized(gems->TitlePluralKey) : std::string()}),
       .onConfirmed = pay,
       .onCancelled = leave,
       .showsCancelButton = true},
      [price](BasicDialogController& question) { question.Run(CloseWhenOver(question, price)); });
}

QxTimedTask::QxTimedTask(const QxWorldMap_TimedTask& record)
    : QxTask(record.participantIDs), startTime_(record.startTime), endTime_(record.endTime) {}

QxTimedTask::QxTimedTask(std::int64_t seconds, std::vector<QxGukey> participants)
    : QxTask(std::move(participants)),
      startTime_(ClientTime::CurrentTime()),
      endTime_(startTime_ + TimeSpan::FromSeconds(static_cast<double>(seconds))) {}

std::shared_ptr<QxTimedTask> QxTimedTask::Of(const QxWorldMap_TimedTask& record) {
  return record.isNull ? nullptr : std::make_shared<QxTimedTask>(record);
}

bool QxTimedTask::IsComplete() const { return ClientTime::CurrentTime() > endTime_; }

float QxTimedTask::SecondsSinceTaskStart() const {
  return static_cast<float>((ClientTime::CurrentTime() - startTime_).TotalSeconds());
}

float QxTimedTask::SecondsRemainingOnTask() const {
  return std::max(0.0f, static_cast<float>((endTime_ - ClientTime::CurrentTime()).TotalSeconds()));
}

QxBattleTask::QxBattleTask(const QxWorldMap_BattleTask& record)
    : QxTask(record.participantIDs), battleCompleted_(record.battleCompleted), isVictorious_(record.isVictory) {}

std::shared_ptr<QxBattleTask> QxBattleTask::Of(const QxWorldMap_BattleTask& record) {
  return record.isNull ? nullptr : std::make_shared<QxBattleTask>(record);
}

std::int32_t QxRewardDefinitionExtensions::RewardCount(const QxReward_RewardDefinition& rewards) {
  return static_cast<std::int32_t>(rewards.equipmentRewards.size() + rewards.jewelRewards.size() +
                                   rewards.heroRewards.size() + rewards.currencyAwarded.size() +
                                   rewards.heroXpUpdatedHeroes.size() + rewards.heroXpUpdatedHeroIDs.size() +
                                   rewards.rankXpUpdatedHeroIDs.size());
}

std::vector<QxGukey> QxRewardDefinitionExtensions::AllXpUpdatedHeroIDs(const QxReward_RewardDefinition& rewards) {
  std::vector<QxGukey> ids = rewards.heroXpUpdatedHeroIDs;
  for (const QxItem_HeroItem& hero : rewards.heroXpUpdatedHeroes) ids.push_back(hero.uniqueID);
  return ids;
}

}  // namespace corvane
