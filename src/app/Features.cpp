#include "app/Features.h"

namespace corvane {

/// Declares and calls the registration function of a feature.
#define ANNOUNCE(feature)     \
  {                           \
    void Register##feature(); \
    Register##feature();      \
  }

// The managers of features receive logins in this order.
void RegisterFeatures() {
  ANNOUNCE(Hud)
  ANNOUNCE(Store)
  ANNOUNCE(Vouchers)
  ANNOUNCE(Notifications)
  ANNOUNCE(Quests)
  ANNOUNCE(WorldMap)
  ANNOUNCE(Friends)
  ANNOUNCE(Chat)
  ANNOUNCE(Guilds)
  ANNOUNCE(GuildWar)
  ANNOUNCE(CorvaneRaids)
  ANNOUNCE(PathOfTheAncients)
  ANNOUNCE(BattleView)
  ANNOUNCE(Festivals)
  ANNOUNCE(Heroes)
  ANNOUNCE(Fusion)
  ANNOUNCE(Coop)
  ANNOUNCE(Crafting)
  ANNOUNCE(Ascension)
  ANNOUNCE(Equipment)
  ANNOUNCE(Inventory)
  ANNOUNCE(Launch)
  ANNOUNCE(Leaderboards)
  ANNOUNCE(Outpost)
  ANNOUNCE(Profile)
  ANNOUNCE(Raids)
  ANNOUNCE(Arena)
  ANNOUNCE(Rewards)
  ANNOUNCE(Summon)
  ANNOUNCE(Teams)
  ANNOUNCE(Tutorial)
  ANNOUNCE(Reminders)
  ANNOUNCE(Debug)
}

}  // namespace corvane
