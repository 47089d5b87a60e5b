#include "gamedata/GameData.h"
#include "protocol/worldmap.h"

#include "protocol/copy.h"
#include "protocol/debug.h"
#include "protocol/events.h"
#include "protocol/timeddialogs.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Arena.h"
#include "realm/answers/Regions.h"
#include "realm/answers/Timespans.h"
#include "realm/game/GameServer.h"
#include "realm/game/WarTimetable.h"

namespace corvane::realm {
namespace {

QxEvents_EventsUpdateMessage EventsOf(const GameData& data) {
  QxEvents_EventsUpdateMessage update;
  for (const Row row : data.eventsData) {
    const bool isOn = IsOpen(row.GetOr("activeTimespan", ""), Now());
    (isOn ? update.events : update.nextEvents).emplace_back().eventID = row.Key();
  }
  if (!update.nextEvents.empty()) update.nextEvent = update.nextEvents.front();
  return update;
}

struct ShownDialogs {
  std::map<std::string, QxTimedDialogs_DialogData> byID;
};

void TellDialogs(Player& player) {
  QxTimedDialogs_StatusMessage status;
  for (const Row row : player.Data().timedDialogsData) {
    QxTimedDialogs_DialogData& dialog = player.Of<ShownDialogs>().byID[std::string(row.Key())];
    dialog.dialogID = row.Key();
    status.dialogIDs.push_back(dialog);
  }
  player.Push(status);
}

}  // namespace

void AnswerWorld(GameServer& server) {
  server.On<QxCopyCSVRequest>([&players = server.GetPlayers()](const QxCopyCSVRequest&, Player&) {
    QxCopyCSVResponse answer;
    answer.timeSpan = TimespansAt(Now());
    answer.guildwarScheduleData = answer.guildwar2ScheduleData = WarTimetable(players.began).Ahead();
    return answer;
  });
  server.On<QxWorldMap_LoginDataRequest>([](const QxWorldMap_LoginDataRequest&, Player& player) {
    SendRifts(player, Tell::No);
    SendMine(player, Tell::No);
    OpenArena(player);
    QxWorldMap_LoginDataResponse answer;
    UpdateTimedRegions(player);
    answer.loginData.map = player.map;
    return answer;
  });

  server.On<QxEvents_EventsDataRequest>([](const QxEvents_EventsDataRequest&, Player& player) {
    player.Push(EventsOf(player.Data()));
    return QxEvents_EventsDataResponse();
  });
  server.On<QxTimedDialogs_StatusRequest>(
      [](const QxTimedDialogs_StatusRequest&, Player& player) { TellDialogs(player); });
  // Without the time when a dialog was last shown, the client would show it again at once.
  server.On<QxTimedDialogs_ShowRequest>([](const QxTimedDialogs_ShowRequest& ask, Player& player) {
    QxTimedDialogs_DialogData& dialog = player.Of<ShownDialogs>().byID[ask.dialogID];
    ++dialog.numShown;
    dialog.lastShown = Now();
    TellDialogs(player);
    QxTimedDialogs_ShowResponse answer;
    answer.dialogID = ask.dialogID;
    return answer;
  });

  server.On<QxDebug_SetTimeOffsetRequest>([&server](const QxDebug_SetTimeOffsetRequest& ask, Player& player) {
    server.MoveTime(ask.offsetSeconds);
    SendMap(player);
    player.Push(EventsOf(player.Data()));
    return QxDebug_SetTimeOffsetResponse();
  });
  server.On<QxDebug_ClearHistoryRequest>([](const QxDebug_ClearHistoryRequest&, Player& player) {
    player.Of<ShownDialogs>() = {};
    TellDialogs(player);
  });
}

}  // namespace corvane::realm
