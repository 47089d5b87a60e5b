// Co-op battles with both players online: lobbies, and the battle that one of them fights for both.
#include <list>

#include "foundation/Json.h"
#include "gamedata/GameData.h"
#include "protocol/hero.h"
#include "protocol/multiplayer.h"
#include "protocol/worldmap.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Dungeons.h"
#include "realm/answers/Regions.h"
#include "realm/game/GameServer.h"

namespace corvane::realm {
namespace {

using State = QxMultiplayer_State;
using Team = QxMultiplayer_Team;
using Answer = QxMultiplayer_MultiplayerSessionReadyResponse;
using Report = QxCoop_ReportReplayCompletedRequest;
using enum QxCoop_CoopState;

// In seconds.
constexpr double mateJoins = 4, mateGivesWay = 40, mateIsReady = 2, matePatience = 90;
constexpr int startsIn = 30, startsSoon = 8;
constexpr double lookRound = 5, roomWaits = 30;
constexpr TimeSpan battleTakes = TimeSpan::FromMinutes(1);

struct Room {
  State state = {};  ///< contains a team for each player in the room
  DateTime opened = Now();
  bool hasBegun = false;           ///< from now on the teams stay the same, so that slower players can begin, too
  std::vector<QxGukey> gone = {};  ///< players who have left since then
  std::optional<Report> report = {};
  std::map<std::string, DateTime> sessions = {};  ///< in which players last reported a team, as after each login
  std::map<std::string, DateTime> away = {};      ///< players who are not in the lobby, with the time
};

class Rooms {
 public:
  explicit Rooms(Players& players) : players_(players) {}

  /// Returns null if the player is in no room. Inhabitants leave it when the battle begins.
  Room* Of(const Player& player) {
    for (Room& room : rooms_)
      if (TeamIn(room, player.id) && std::ranges::count(room.gone, player.id) == 0 &&
          !(room.hasBegun && IsMate(player.id)))
        return &room;
    return nullptr;
  }
  static Team* TeamIn(Room& room, const QxGukey& player) {
    const auto team = std::ranges::find(room.state.teams, player, &Team::ownerGukey);
    return team == room.state.teams.end() ? nullptr : &*team;
  }
  bool IsMate(const QxGukey& id) const { return std::ranges::count(players_.Inhabitants(), id, &Player::id) > 0; }

  /// Returns the leader, or the guest of an inhabitant, because only a client can fight.
  QxGukey WhoFights(const Room& room, const Player& player) const {
    return IsMate(room.state.leaderGukey) ? player.id : room.state.leaderGukey;
  }

  Room& Open(Player& leader, State state) {
    Leave(leader);
    Room& room = rooms_.emplace_back(Room{.state = std::move(state)});
    room.state.leaderGukey = leader.id;
    Enter(room, leader);
    return room;
  }
  void Enter(Room& room, Player& player) {
    Team& team = room.state.teams.emplace_back();
    if (IsMate(player.id))
      team = TeamLentBy(player);
    else
      team.ownerGukey = player.id;
  }
  /// If the leader leaves before the battle, the room is closed.
  void Leave(Player& player) {
    Room* room = Of(player);
    if (!room) return;
    if (room->hasBegun) {
      room->gone.push_back(player.id);
    } else {
      std::erase_if(room->state.teams, [&](const Team& team) { return team.ownerGukey == player.id; });
      std::erase(room->state.readyPlayers, player.id);
      Tell(*room);
    }
    const bool isLeft = std::ranges::all_of(room->state.teams, [&](const Team& team) {
      return IsMate(team.ownerGukey) || std::ranges::count(room->gone, team.ownerGukey) > 0;
    });
    const QxGukey leader = room->state.leaderGukey;
    if (isLeft || (leader == player.id && !room->hasBegun))
      rooms_.remove_if([room](const Room& its) { return &its == room; });
    else if (!IsMate(leader))
      AwaitMate(*players_.Find(leader));
  }

  /// The battle starts a fixed time after the players are ready.
  void SetReady(Room& room, const QxGukey& player, bool isReady) {
    std::erase(room.state.readyPlayers, player);
    if (isReady) room.state.readyPlayers.push_back(player);
    const std::size_t ready = room.state.readyPlayers.size();
    const bool areAll = ready > 1 && ready == room.state.teams.size();
    room.state.gameStartTime = ready == 0 ? DateTime() : Now() + TimeSpan::FromSeconds(areAll ? startsSoon : startsIn);
    Tell(room);
  }
  void Tell(const Room& room) const {
    QxMultiplayer_StateMessage message;
    message.state = room.state;
    for (const Team& team : room.state.teams)
      if (const auto player = players_.Find(team.ownerGukey)) player->Push(message);
  }

  /// Removes players who stay disconnected.
  void LookRound(Player& player) {
    player.After(lookRound, [this](Player& its) {
      Room* room = Of(its);
      if (!room || room->hasBegun) return;
      for (const Team& team : room->state.teams) {
        const auto other = players_.Find(team.ownerGukey);
        if (IsMate(other->id)) continue;
        // Players who have restarted the game are online, but have left the lobby.
        const std::string id = other->id.ToString();
        if (other->Online() && room->sessions[id] == other->Summary().lastSessionStartDate) {
          room->away.erase(id);
        } else if (const DateTime since = room->away.try_emplace(id, Now()).first->second;
                   (Now() - since).TotalSeconds() > roomWaits) {
          Leave(*other);  // and maybe the room with it
          break;
        }
      }
      LookRound(its);
    });
  }
  /// Inhabitants join only after other players of the guild had time to do so.
  void AwaitMate(Player& leader) {
    const bool hasOthers = std::ranges::any_of(
        MatesOf(players_, leader), [this](const Player* mate) { return !IsMate(mate->id) && mate->Online(); });
    leader.After(hasOthers ? mateGivesWay : mateJoins, [this](Player& its) {
      Room* room = Of(its);
      auto mates = MatesOf(players_, its);
      std::erase_if(mates, [this](const Player* mate) { return !IsMate(mate->id) || Of(*mate); });
      if (!room || room->hasBegun || room->state.teams.size() > 1 || mates.empty()) return;
      Enter(*room, *mates[its.Draw(mates.size())]);
      Tell(*room);
    });
  }
  /// Inhabitants copy the player's ready state after a moment.
  void FollowPlayer(Player& player) {
    player.After(mateIsReady, [this](Player& its) {
      Room* room = Of(its);
      if (!room) return;
      const bool isReady = std::ranges::count(room->state.readyPlayers, its.id) > 0;
      for (const Team& team : std::vector(room->state.teams))
        if (IsMate(team.ownerGukey)) SetReady(*room, team.ownerGukey, isReady);
    });
  }

  Answer Start(const QxMultiplayer_StartMultiplayerRequest& ask, Player& player) {
    State state;
    state.gameType = ask.gameType;
    state.missionXML = ask.missionXML;
    state.metaData = ask.metaData;
    Answer answer;
    answer.state = Open(player, std::move(state)).state;
    LookRound(player);
    AwaitMate(player);
    return answer;
  }

  Answer Join(const QxMultiplayer_JoinMultiplayerWithLeaderRequest& ask, Player& player) {
    const auto leader = players_.Find(ask.leaderGukey);
    if (!leader || leader.get() == &player || leader->guild != player.guild || player.guild.IsEmpty())
      throw Refusal("coop_dungeon_err_leader_has_left_desc");
    Leave(player);
    Room* room = Of(*leader);
    if (!room && IsMate(leader->id)) room = OpenForMate(*leader, player);
    if (!room || room->hasBegun) throw Refusal("coop_dungeon_err_leader_has_left_desc");
    if (room->state.teams.size() > 1)  // inhabitants make room for players
      if (const auto mate = players_.Find(room->state.teams.back().ownerGukey); IsMate(mate->id)) Leave(*mate);
    if (room->state.teams.size() > 1) throw Refusal("multiplayer_room_is_full");
    Enter(*room, player);
    Tell(*room);
    LookRound(player);
    Answer answer;
    answer.state = room->state;
    return answer;
  }

  /// Opens a room led by an inhabitant, for the guest's next floor. It is closed after a while.
  Room* OpenForMate(Player& mate, Player& guest) {
    if (guest.map.coopRegions.empty()) return nullptr;
    const auto& region = guest.map.coopRegions.front();
    const Row row = guest.Data().regionSchedulesData.At(region.regionKey);
    const auto node = row.GetOr("node" + std::to_string(std::min(region.floorsDefeated + 1, 5)), "");
    State state;
    state.gameType = QxMultiplayer_GameTypes::COOP_2VBOSS;
    state.missionXML = guest.Data().nodeTypesData.At(node).Get<std::string>("missionFixed");
    state.metaData = JsonObject{{"regionKey", region.regionKey},
                                {"nodeKey", node},
                                {"chatRoomKey", QxGukey(mate.id.c0, guest.id.c1).ToString()}}
                         .ToJson();
    Room& room = Open(mate, std::move(state));
    guest.After(matePatience, [this, opened = room.opened](Player& its) {
      const Room* room = Of(its);
      if (room && room->opened == opened && !room->hasBegun && room->state.readyPlayers.empty())
        Leave(*players_.Find(room->state.leaderGukey));
    });
    return &room;
  }

 private:
  Players& players_;
  std::list<Room> rooms_;
};

void Finish(Player& player, QxWorldMap_CoopRegion& region, const Report& report) {
  QxCoop_CoopTask& task = region.coopTask;
  task.coopState = ReplayCompleted;
  task.replayID = report.replayID;
  task.result = report.result;
  task.damageSummary = report.damageSummary;
  task.duration = report.duration;
  task.lastStage = report.lastStage;
  task.endDate = Now();
  const Row row = player.Data().regionSchedulesData.At(region.regionKey);
  std::int32_t floor = 1;
  while (row.Has("node" + std::to_string(floor)) && row.GetOr("node" + std::to_string(floor), "") != task.nodeKey)
    ++floor;
  region.floorsAttempted = std::max(region.floorsAttempted, floor);
  if (report.result == QxMission_MissionResult::Victory) {
    task.rewards = RewardsOf(player, task, {task.nodeKey});
    region.floorsDefeated = std::max(region.floorsDefeated, floor);
  }
  QxWorldMap_UpdateCoopDungeonRegionProgressMessage progress;
  progress.coopRegionKey = region.regionKey;
  progress.floorsAttempted = region.floorsAttempted;
  progress.floorsDefeated = region.floorsDefeated;
  progress.leader = task.leaderID;
  progress.participants = {player.id};
  for (const Team& team : task.teams) progress.participants.push_back(team.ownerGukey);
  player.Push(progress);
}

/// If the client reports no result in time, the player gets the energy back.
void AwaitReport(Player& player, const QxWorldMap_CoopRegion& region) {
  const DateTime begun = region.coopTask.beginDate;
  player.After(SecondsUntil(begun + battleTakes), [id = region.regionID, begun](Player& its) {
    QxWorldMap_CoopRegion& region = DungeonOf(its, id);
    if (region.coopTask.isNull || region.coopTask.coopState != PreComputing || region.coopTask.beginDate != begun)
      return;
    PayForDungeon(its, -1);
    EndDungeonTask(region);
    SendMap(its);
  });
}

QxCoop_BeginCoopResponse Begin(Rooms& rooms, const QxCoop_BeginCoopRequest& ask, Player& player) {
  Room* room = rooms.Of(player);
  if (!room) throw Refusal("coop_dungeon_err_leader_has_left_desc");
  QxWorldMap_CoopRegion& region = DungeonOf(player, ask.regionID);
  QxCoop_CoopTask task = BeginDungeonTask(player, region, ask.characterIDs, ask.airshipID);
  PayForDungeon(player, 1);
  room->hasBegun = true;
  task.leaderID = rooms.WhoFights(*room, player);
  task.nodeKey = ask.nodeKey;
  for (const Team& team : room->state.teams)
    if (team.ownerGukey != player.id) task.teams.push_back(team);
  region.coopTask = std::move(task);
  if (room->report) Finish(player, region, *room->report);
  AwaitReport(player, region);
  QxCoop_BeginCoopResponse answer;
  answer.coopTask = region.coopTask;
  return answer;
}

/// Handles the result from the leader's client for all players in the room.
void TakeReport(Players& players, Rooms& rooms, const Report& ask, Player& player) {
  Room* room = rooms.Of(player);
  if (!room || !room->hasBegun || room->report || ask.leaderID != player.id ||
      rooms.WhoFights(*room, player) != player.id)
    return;
  room->report = ask;
  for (const Team& team : room->state.teams) {
    const auto its = players.Find(team.ownerGukey);
    for (QxWorldMap_CoopRegion& region : its->map.coopRegions) {
      if (region.coopTask.isNull || region.coopTask.coopState != PreComputing) continue;
      Finish(*its, region, ask);
      QxCoop_ReportReplayCompletedResponse message;
      message.leaderID = ask.leaderID;
      message.coopTask = region.coopTask;
      its->Push(message);
    }
  }
}

void End(const QxCoop_EndCoopRequest& ask, Player& player) {
  for (QxWorldMap_CoopRegion& region : player.map.coopRegions) {
    if (region.coopTask.isNull || region.coopTask.leaderID != ask.leaderID) continue;
    if (region.coopTask.coopState != ReplayCompleted) throw Refusal("label_error");
    const QxCoop_CoopTask task = region.coopTask;
    EndDungeonTask(region);
    GiveDungeonRewards(player, task, {task.nodeKey}, task.rewards, ask.sellInfo);
  }
}

}  // namespace

void AnswerCoopRooms(GameServer& server) {
  Players& players = server.GetPlayers();
  const auto rooms = std::make_shared<Rooms>(players);
  for (const auto& [device, player] : players)
    for (const QxWorldMap_CoopRegion& region : player->map.coopRegions) AwaitReport(*player, region);
  server.On<QxMultiplayer_StartMultiplayerRequest>(
      [rooms](const QxMultiplayer_StartMultiplayerRequest& ask, Player& player) { return rooms->Start(ask, player); });
  server.On<QxMultiplayer_JoinMultiplayerWithLeaderRequest>(
      [rooms](const QxMultiplayer_JoinMultiplayerWithLeaderRequest& ask, Player& player) {
        return rooms->Join(ask, player);
      });
  server.On<QxMultiplayer_LeaveCurrentMultiplayerSessionRequest>(
      [rooms](const QxMultiplayer_LeaveCurrentMultiplayerSessionRequest&, Player& player) { rooms->Leave(player); });
  const auto setReady = [rooms](Player& player, bool isReady) {
    Room* room = rooms->Of(player);
    if (!room) return;
    rooms->SetReady(*room, player.id, isReady);
    rooms->FollowPlayer(player);
  };
  server.On<QxMultiplayer_ReadyMessage>(
      [setReady](const QxMultiplayer_ReadyMessage&, Player& player) { setReady(player, true); });
  server.On<QxMultiplayer_UnreadyMessage>(
      [setReady](const QxMultiplayer_UnreadyMessage&, Player& player) { setReady(player, false); });
  server.On<QxMultiplayer_ReportTeamGukeysMessage>(
      [rooms](const QxMultiplayer_ReportTeamGukeysMessage& ask, Player& player) {
        Room* room = rooms->Of(player);
        if (!room) return;
        room->sessions[player.id.ToString()] = player.Summary().lastSessionStartDate;
        room->away.erase(player.id.ToString());  // an unstable line may work only between two looks
        Team& team = *Rooms::TeamIn(*room, player.id);
        team.heroes.clear();
        for (const QxGukey& id : ask.heroGukeys) team.heroes.push_back(player.Shown(player.Hero(id)));
        team.indices = ask.indices;
        room->state.reportID = ask.reportID;
        ++room->state.reportID.id;  // the client only accepts the answer to its latest report
        rooms->Tell(*room);
      });

  server.On<QxCoop_BeginCoopRequest>(
      [rooms](const QxCoop_BeginCoopRequest& ask, Player& player) { return Begin(*rooms, ask, player); });
  server.On<Report>([&players, rooms](const Report& ask, Player& player) { TakeReport(players, *rooms, ask, player); });
  server.On<QxCoop_EndCoopRequest>([](const QxCoop_EndCoopRequest& ask, Player& player) {
    End(ask, player);
    return QxCoop_EndCoopResponse();
  });
}

}  // namespace corvane::realm
