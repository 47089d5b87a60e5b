#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/Templates.h"
#include "features/arena/ArenaController.h"
#include "features/arena/ArenaRaidScreenController.h"
#include "features/arena/ArenaRewardPanel.h"
#include "features/arena/ArenaScreenController.h"
#include "features/arena/ArenaTVDialogController.h"
#include "features/arena/ArenaTierPanel.h"
#include "features/arena/DuelingHallScreenController.h"
#include "features/raids/QxArenaRaidTask.h"
#include "net/ClientTime.h"
#include "ui/screens/Examples.h"

namespace corvane {
namespace {

/// Returns a raid with a victory, a defeat and a battle in progress.
std::shared_ptr<QxArenaRaidTask> ExampleRaid() {
  QxWorldMap_RaidTask raid;
  raid.raidState = QxWorldMap_RaidState::Active;
  QxPVP_ArenaOpponent& opponent = raid.opponents.emplace_back();
  opponent.player.playerID = LocalPlayer().KesplayerGukey().ToString();
  opponent.player.accountName = LocalPlayer().AccountName();
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (raid.participantIDs.size() < 5) raid.participantIDs.push_back(hero->uniqueID);
  using enum QxMission_MissionResult;
  for (const QxMission_MissionResult result : {Victory, Defeat, None}) {
    QxWorldMap_RaidTaskSegment& battle = raid.segments.emplace_back();
    battle.beginDate =
        ClientTime::CurrentTime() + TimeSpan::FromMinutes(4 * static_cast<int>(raid.segments.size()) - 14);
    battle.endDate = battle.beginDate + TimeSpan::FromMinutes(4);
    battle.result = result;
    if (result != Victory) continue;
    for (const char* currency : {"trophy", "pvpblades"}) {
      QxCurrency_Pair& pair = battle.rewards.currencyAwarded.emplace_back();
      pair.currencyKey = currency;
      pair.currencyAmount = 25;
    }
  }
  return std::make_shared<QxArenaRaidTask>(raid);
}

}  // namespace

void RegisterArena() {
  using engine::Templates;
  Templates::Register<ArenaScreenController>("Arena");
  Templates::Register<ArenaRaidScreenController>("ArenaRaid");
  Templates::Register<ArenaTVDialogController>("ArenaTVDialog");
  Templates::Register<DuelingHallScreenController>("DuelingHall");
  Templates::Components<ArenaController, ArenaRewardPanel, ArenaTierPanel>();
  Examples::Add([](ArenaRaidScreenController& dialog) { dialog.Initialize({ExampleRaid()}); });
}

}  // namespace corvane
