#include "realm/answers/Answers.h"

namespace corvane::realm {

/// Calls the function of a domain, which is in the file with this name.
#define ANSWER(domain)                \
  {                                   \
    void Answer##domain(GameServer&); \
    Answer##domain(server);           \
  }

void AnswerAll(GameServer& server) {
  ANSWER(Login)
  ANSWER(Account)
  ANSWER(AncientPath)
  ANSWER(Arena)
  ANSWER(BossRaids)
  ANSWER(Buildings)
  ANSWER(Calendars)
  ANSWER(CommanderSkills)
  ANSWER(CoopRooms)
  ANSWER(Currency)
  ANSWER(Debug)
  ANSWER(Dungeons)
  ANSWER(Equipment)
  ANSWER(Friends)
  ANSWER(Referrals)
  ANSWER(Guilds)
  ANSWER(GuildMembers)
  ANSWER(GuildWar)
  ANSWER(GuildWar2)
  ANSWER(Heroes)
  ANSWER(HeroCrafting)
  ANSWER(HeroGrowth)
  ANSWER(HeroRanks)
  ANSWER(IgnoreList)
  ANSWER(Items)
  ANSWER(Leaderboards)
  ANSWER(Lessons)
  ANSWER(Mine)
  ANSWER(Missions)
  ANSWER(PvpTeams)
  ANSWER(Quests)
  ANSWER(Raids)
  ANSWER(Recovery)
  ANSWER(Rifts)
  ANSWER(Store)
  ANSWER(Temples)
  ANSWER(TimedRewards)
  ANSWER(Vouchers)
  ANSWER(World)
}

}  // namespace corvane::realm
