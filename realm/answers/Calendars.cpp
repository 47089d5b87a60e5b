#include "realm/game/Calendars.h"

#include "gamedata/GameData.h"
#include "protocol/dailyloginrewards.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"
#include "realm/game/Now.h"
#include "realm/game/Rewards.h"

namespace corvane::realm {
namespace {

constexpr const char* monthId = "calendar_month";
constexpr TimeSpan longAbsence = TimeSpan::FromDays(14);

std::vector<Row> DaysOf(const GameData& data, const std::string& calendar, std::int32_t version = 1) {
  std::vector<Row> days;
  for (const Row row : data.calendarRewardsData.Find(calendar))
    if (row.GetOr("version", 1) == version) days.push_back(row);
  return days;
}

/// Grants the next reward of the calendar. Returns false if there is none left.
bool Give(Player& player, const std::vector<Row>& days, std::uint8_t& granted) {
  if (granted >= days.size()) return false;
  Grant(player, ReadRewards(days[granted].GetOr("rewardItems", "")));
  ++granted;
  return true;
}

/// Grants one reward per day: first those for new players, then those for a return after a long absence, then those of
/// the monthly calendar, which repeats.
QxDailyLoginRewards_UpdateMessage Visit(Player& player) {
  const GameData& data = player.Data();
  const JsonObject& defs = data.gameDefs;
  const TimeSpan reset = TimeSpan::FromHours(defs.GetOr("daily_reset_hour", 0));
  const auto dayOf = [&](DateTime time) { return (time - reset).Date(); };
  const std::string newPlayerId = defs.Get<std::string>("new_player_calendar_id");
  const std::string lapsedId = defs.Get<std::string>("lapsed_player_calendar_id");
  const std::int32_t version = player.account.newPlayerCalendarVersion;
  const TimeSpan lapsedLasts = TimeSpan::FromHours(defs.Get<std::int32_t>("hours_til_lapsed_player_calendar_expires"));

  Calendars& calendars = player.Of<Calendars>();
  const DateTime now = Now();
  const DateTime last = calendars.lastVisit.IsSet() ? calendars.lastVisit : player.created;
  if (calendars.lastVisit.IsSet() && now - last > longAbsence) {
    calendars.returned = now;
    calendars.lapsed = 0;
  }
  calendars.lastVisit = now;

  QxDailyLoginRewards_UpdateMessage status;
  if (dayOf(now) > dayOf(last)) {
    const std::vector<Row> month = DaysOf(data, monthId);
    status.newPlayerRewardGrantedNow = Give(player, DaysOf(data, newPlayerId, version), calendars.newPlayer);
    if (!status.newPlayerRewardGrantedNow && calendars.returned.IsSet() && now < calendars.returned + lapsedLasts)
      status.lapsedRewardGrantedThisLogin = Give(player, DaysOf(data, lapsedId), calendars.lapsed);
    if (!status.newPlayerRewardGrantedNow && !status.lapsedRewardGrantedThisLogin) {
      if (calendars.month >= month.size()) calendars.month = 0;
      status.dailyLoginRewardGrantedNow = Give(player, month, calendars.month);
    }
  }

  const auto tell = [&](QxDailyLoginRewards_CalendarData& record, const std::string& id, DateTime start,
                        std::uint8_t granted) {
    record.currentCalendarId = id;
    record.startDate = start;
    record.nextGrantingDate = dayOf(now) + TimeSpan::FromDays(1) + reset;
    record.numGranted = granted;
  };
  tell(status.newPlayerCalendar, newPlayerId, player.created, calendars.newPlayer);
  tell(status.dailyLoginCalendar, monthId, player.created, calendars.month);
  if (calendars.returned.IsSet()) tell(status.lapsedLoginCalendar, lapsedId, calendars.returned, calendars.lapsed);
  return status;
}

}  // namespace

void AnswerCalendars(GameServer& server) {
  server.On<QxDailyLoginRewards_RewardsDataRequest>([](const QxDailyLoginRewards_RewardsDataRequest&, Player& player) {
    QxDailyLoginRewards_RewardsDataResponse answer;
    answer.status = Visit(player);
    return answer;
  });
}

}  // namespace corvane::realm
