/*
 * Finds the dates of the game's reminders in the state of the player and in the game data.
 * `RegisterReminders` hands the functions to `LocalNotificationsManager`, which calls them when
 * the game loses focus, each with a `Reminders` that carries the id of its kind. Since `At` drops
 * dates that are past or `Never`, many functions pass on a date unchecked.
 */
#include <random>

#include "account/ClientAccountData.h"
#include "account/ConditionsChecker.h"
#include "features/raids/QxTask.h"
#include "features/worldmap/heroevents/HeroEventRegionsView.h"
#include "features/worldmap/regions/MineRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Localized.h"
#include "gamedata/EventLookups.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "net/ClientTime.h"
#include "services/LocalNotificationsManager.h"

namespace corvane {
namespace {

const WorldMap& Map() { return LocalPlayer().Get<WorldMap>(); }
DateTime Now() { return ClientTime::CurrentTime(); }
std::int32_t Tunable(const char* name, std::int32_t fallback) {
  return GameData::Current().gameDefs.GetOr(name, fallback);
}

// --- the map ---

void Explorations(const Reminders& remind) {
  for (const auto& region : Map().ActiveRegions())
    if (const auto* rift = dynamic_cast<const ExploreRegion*>(region.get()); rift && rift->IsExploring())
      remind.At(rift->explorationTask()->CompleteDate(), "notif_region_explored");
}

void Raids(const Reminders& remind) {
  for (const auto& region : Map().ActiveRegions())
    if (region->raidTask())
      remind.At(region->raidTask()->CompleteDate(), "notif_raid_regionname_complete", {region->RegionTitle()});
}

void Mine(const Reminders& remind) {
  const auto& mine = Map().GetMineRegion();
  if (mine && mine->expirationTask()) remind.At(mine->expirationTask()->CompleteDate(), "notif_mine_region_expired");
}

// Reminds of a raid only if it completes before the mine expires. If the mine expires at 14:00 and
// the raid would complete at 15:00, `Mine` alone reminds.
void MineRaid(const Reminders& remind) {
  const auto& mine = Map().GetMineRegion();
  if (!mine || !mine->expirationTask() || !mine->mineNode() || !mine->mineNode()->raidedTask) return;
  const DateTime raided = mine->mineNode()->raidedTask->CompleteDate();
  if (raided < mine->expirationTask()->CompleteDate()) remind.At(raided, "notif_mine_raided");
}

// Applies when no airship is on an exploration. With the fallback of 0 hours the date is not in
// the future and `At` drops it, so the reminder needs a positive value in the game data.
void IdleAirships(const Reminders& remind) {
  if (LocalPlayer().getAirshipsBusyByContext(BusyContext::RiftExploreMission) == 0)
    remind.At(Now() + TimeSpan::FromHours(Tunable("hours_til_airship_notif", 0)), "notif_unassigned_airships");
}

void EpicRifts(const Reminders& remind) {
  // Different times for different players.
  static std::minstd_rand random{std::random_device()()};
  // Both bounds are included, so the delay is at most one second short of five minutes.
  std::uniform_int_distribution<> delay(0, 299);
  // The date is checked without its delay. Otherwise a rift that appeared two minutes ago could
  // still be announced if its delay were 280 seconds.
  for (const DateTime date : Services::Get<LocalNotificationsManager>().EpicDates())
    if (date > Now()) remind.At(date + TimeSpan::FromSeconds(delay(random)), "notif_epic_spawned");
}

// --- currencies ---

void Full(const Reminders& remind, const char* currency, const char* textKey) {
  remind.At(LocalPlayer().CurrencyFullDate(currency), textKey);
}

// The energy matters only while a hero event is running. The first region with time left is
// enough, and returning there avoids setting the same reminder again for another region.
void HeroEventEnergy(const Reminders& remind) {
  for (const Row row : GameData::Current().regionSchedulesData)
    if (row.GetOr("regionType", "") == "heroEvent" &&
        HeroEventRegionsView::GetSecondsRemainingForHeroEventWithKey(std::string(row.Key())) > 0)
      return Full(remind, "hero_event_energy", "notif_hero_event_energy_full");
}

// --- events ---

void Events(const Reminders& remind) {
  const DateTime limit = Now() + TimeSpan::FromDays(Tunable("local_notifs_event_start_time_limit_days", 10));
  // At least 1, because the countdown below stops exactly at 0. Starting from 0 it would go to -1
  // and no longer limit anything.
  std::int32_t left = std::max(Tunable("local_notifs_event_max_num_notifs", 10), 1);
  // The order by start time makes the limited number go to the earliest events. With the
  // fallbacks, these are up to ten events that start within ten days.
  for (const EventDataRecord& event : GetEventsDataSortedByStartTime()) {
    if (event.notifTextID.empty() || event.startTime <= Now() || event.startTime >= limit) continue;
    remind.At(event.startTime, event.notifTextID);
    if (--left == 0) return;
  }
}

// Sets a single reminder, at the earliest of the four marks that is still ahead. If the event ends
// in 20 hours, the mark at 24 has passed, so the player is reminded in 4 hours that 16 are left.
// In the last 4 hours there is none.
void HeroEventEnd(const Reminders& remind) {
  const Row event = GetCurrentHeroEventData();
  const DateTime end = event ? GetNextTimespanEnd(Now(), event.GetOr("activeTimespan", "")) : Never;
  if (end == Never) return;
  for (const int hours : {24, 16, 8, 4}) {
    const DateTime date = end - TimeSpan::FromHours(hours);
    if (date > Now())
      return remind.At(date, "notif_hero_event_ends",
                       {Localized(event.GetOr("eventTitleKey", "Hero Rift")), std::to_string(hours)});
  }
}

/// Reminders from a table for players who have been away for a long time.
void Conditional(const Reminders& remind) {
  // Rows whose offset cannot be parsed are skipped. The others pass their own id, so that several
  // can be told apart; an empty id falls back to that of the kind.
  for (const Row row : GameData::Current().conditionalNotifs)
    if (ConditionsChecker::HasMetAllConditions(row.GetOr("conditions", "")))
      if (const auto offset = ParseDuration(row.GetOr("timeOffset", "0")))
        remind.At(Now() + *offset, row.GetOr("message", ""), row.GetOr("id", ""));
}

}  // namespace

// The last three kinds leave out the flag and therefore reach new players too. Calling this again
// replaces the kinds instead of doubling them.
void RegisterReminders() {
  constexpr bool afterIntro = true;
  // `Kind` holds plain pointers: the ids are literals that outlive the list, and the lambdas must
  // not capture anything.
  for (const LocalNotificationsManager::Kind kind : std::initializer_list<LocalNotificationsManager::Kind>{
           {"regionExplored", Explorations, afterIntro},
           {"raidComplete", Raids, afterIntro},
           {"mineRegionExpired", Mine, afterIntro},
           {"mineRaided", MineRaid, afterIntro},
           {"unassignedAirships", IdleAirships, afterIntro},
           {"epicSpawned", EpicRifts, afterIntro},
           {"riftDump",
            [](const Reminders& remind) { remind.At(LocalNotificationsManager::NextDailyReset(), "notif_rift_dump"); },
            afterIntro},
           {"energyFull", [](const Reminders& remind) { Full(remind, "energy", "notif_energy_full"); }, afterIntro},
           {"templeKeysFull", [](const Reminders& remind) { Full(remind, "temple_key", "notif_temple_keys_full"); },
            afterIntro},
           {"arenaTokensFull", [](const Reminders& remind) { Full(remind, "arena_energy", "notif_arena_tokens_full"); },
            afterIntro},
           {"heroEventCurrencyFull", HeroEventEnergy, afterIntro},
           {"retention", Conditional},
           {"eventStarted", Events},
           {"heroEventEnds", HeroEventEnd},
       })
    LocalNotificationsManager::Add(kind);
}

}  // namespace corvane
