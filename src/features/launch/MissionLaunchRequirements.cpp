// Requirements for starting a mission, and the start of raids.
#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "features/launch/LaunchCurrency.h"
#include "features/launch/MissionLaunchScreenController.h"
#include "features/launch/RequiredHeroesPanel.h"
#include "features/launch/TeamSlots.h"
#include "features/raids/RaidAmountDialogController.h"
#include "protocol/account.h"
#include "session/GameLaunchData.h"
#include "ui/screens/CorvaneDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

void MissionLaunchScreenController::CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) {
  const Heroes heroes = teamSlots->Heroes();
  if (heroes.empty() && !kind_.IsDefense())
    return OnlyInform("missionlaunch_title_no_characters", "missionlaunch_text_no_characters", std::move(onFailure));
  if (!requiredHeroesPanel_->MeetsHeroRequirements(heroes)) {
    requiredHeroesPanel_->ShowHeroRequirements(setup_.heroRequirements, true);
    return OnlyInform("hero_event_missing_heroes_title", "hero_event_missing_heroes_new", std::move(onFailure));
  }
  QxGukey airshipID;
  if (setup_.needsAirship && !heroes.empty()) {
    airshipID = ChooseAirship();
    if (airshipID.IsEmpty()) return CorvaneDialogPresenter::ShowOutOfAirships(std::move(onFailure));
  }
  CheckCurrency(Bound(this, [then = std::move(then), airshipID] { then(airshipID); }));
}

QxGukey MissionLaunchScreenController::ChooseAirship() const {
  if (kind_.IsDefense())
    for (const QxGukey& id : setup_.initialIDs)
      if (LocalPlayer().getAirshipByID(id)) return id;
  return LocalPlayer().firstAvailableAirshipID(setup_.context);
}

void MissionLaunchScreenController::CheckCurrency(std::function<void()> then) const {
  if (kind_.currency.empty()) return then();
  if (kind_.currency == "energy" &&
      LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::MaxEnergy) < static_cast<float>(setup_.currencyCost))
    return OnlyInform("currency_not_enough_energy_title", "currency_not_enough_raid_energy_message");
  CheckCurrencyAndGo(kind_.currency, setup_.currencyCost, std::move(then));
}

void MissionLaunchScreenController::CheckRaidRequirements(const QxGukey& airshipID) {
  if (!teamSlots->IDs(TeamType::Ally).empty()) return OnlyInform("friends_cant_raid_title", "friends_cant_raid_msg");
  if (!kind_.canRaid) return;
  const auto onAmount = Bound(this, [this, airshipID](bool confirmed, std::int32_t amount) {
    if (confirmed) StartRaid(airshipID, amount);
  });
  const bool isArena = setup_.type == MissionType::Arena;
  const std::int32_t most = isArena ? Session::Current().LaunchData().ArenaRaidLimit : -1;
  Director().PushDialogWithKey("RaidAmount", [=, this](RaidAmountDialogController& dialog) {
    dialog.Init(setup_.currencyCost, std::string(kind_.currency), onAmount, most, isArena);
  });
}

void MissionLaunchScreenController::StartRaid(const QxGukey& airshipID, std::int32_t amount) {
  MissionLaunchScreenResult result = MakeResult(airshipID);
  result.raidAmount = amount;
  setup_.onResult(result);
}

}  // namespace corvane
