#include "features/raids/QxArenaRaidTask.h"

#include "battle/flow/MissionInfo.h"
#include "features/launch/PvpMission.h"
#include "foundation/Errors.h"

namespace corvane {

const QxPVP_ArenaOpponent& QxArenaRaidTask::OpponentOf(std::size_t segment) const {
  if (GetOpponents().empty()) throw FormatError("A raid in the arena has no opponents");
  return GetOpponents()[segment % GetOpponents().size()];
}

engine::Routine QxArenaRaidTask::FightBattles() {
  const std::vector<QxGukey> heroes = ParticipantsWhoAreStillThere();
  for (std::size_t i = 0; i < GetSegments().size(); ++i) {
    const QxPVP_ArenaOpponent& opponent = OpponentOf(i);
    const PvpMission mission(opponent.player.playerID, "arena", opponent.team.heroes);
    const auto battle = mission.MakeBattle(heroes, MissionType::Arena);
    battle->SetTicketID(GetSegments()[i].ticket);
    co_await Fight(i, battle);
  }
}

}  // namespace corvane
