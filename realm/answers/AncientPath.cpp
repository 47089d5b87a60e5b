#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "gamedata/PathNode.h"
#include "gamedata/Timespans.h"
#include "protocol/debug.h"
#include "protocol/mission.h"
#include "protocol/pathoftheancients.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Timespans.h"
#include "realm/game/GameServer.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Tickets.h"

namespace corvane::realm {
namespace {

using Phase = QxPathOfTheAncients_PhaseType;
using Results = std::vector<QxPathOfTheAncients_HeroBattleResultsData>;

/// A player's progress on the current path, which restarts every week.
class Walk {
 public:
  QxPathOfTheAncients_PlayerData state;

  static Walk& Of(Player& player) {
    Walk& walk = player.Of<Walk>();
    const DateTime week = TimeSpanBoundary("Monday-0").Last(Now());
    if (std::exchange(walk.week_, week) != week)
      walk.Begin(player, 1);
    else if (walk.phases_.empty())
      walk.GoOn(player.Data());
    return walk;
  }

  void Keep(const auto& keep) { keep("state", state), keep("week", week_); }

  void Begin(Player& player, std::int32_t rank) {
    state = {};
    for (const Row path : player.Data().pathOfTheAncientsScheduleData)
      if (IsOpen(path.GetOr("activeTimespan", ""), Now())) state.currentPathID = path.Key();
    state.currentRank = rank;
    phases_ = PathPhase::PhasesOf(player.Data(), state.currentPathID);
    Enter(player, 0);
  }

  /// Returns the node if the player can fight there now, otherwise null.
  const PathNode* OpenNode(const std::string& nodeID) const {
    if (phase_ == phases_.size()) return nullptr;
    for (const PathNode& node : phases_[phase_].nodes) {
      const bool isDone = IsDone(node);
      if (node.GlobalID() == nodeID) return isDone ? nullptr : &node;
      if (!isDone && node.PhaseType == Phase::survival) return nullptr;  // survival nodes have a fixed order
    }
    return nullptr;
  }

  /// In a split phase each hero can fight once, in a survival phase until defeated.
  bool CanFight(const QxGukey& hero) const {
    for (const auto& node : state.nodeData)
      for (const auto& its : node.heroData)
        if (its.heroID == hero && (state.currentPhaseType == Phase::split || its.healthFraction <= 0)) return false;
    return true;
  }

  void OnFought(Player& player, const Battle& battle, bool isWon, const Results& results) {
    auto node = std::ranges::find(state.nodeData, battle.nodeKey, &QxPathOfTheAncients_NodeData::nodeID);
    if (node == state.nodeData.end()) node = state.nodeData.emplace(node);
    node->nodeID = battle.nodeKey;
    node->complete = isWon;
    if (state.currentPhaseType != Phase::standard)
      for (const QxGukey& id : battle.characterIDs) {
        auto& hero = node->heroData.emplace_back();
        hero.heroID = id;
        const auto its = std::ranges::find(results, id, &Results::value_type::heroID);
        hero.healthFraction = its != results.end() ? its->healthFractionRemaining : isWon ? 1.0f : 0.0f;
      }
    const auto& nodes = phases_[phase_].nodes;
    if (std::ranges::all_of(nodes, [this](const PathNode& one) { return IsDone(one); })) Enter(player, phase_ + 1);
    Tell(player);
  }

  /// Returns to the phase after the last checkpoint.
  void FallBack(Player& player) {
    std::size_t phase = phase_;
    while (phase > 0 && phases_[phase - 1].PhaseType != Phase::checkpoint) --phase;
    if (phase == 0 || IsComplete()) throw Refusal("label_error");
    Enter(player, phase);
  }

  /// Moves to a phase without the rewards on the way.
  void GoTo(const std::string& phaseID) {
    const auto phase = std::ranges::find(phases_, phaseID, &PathPhase::PhaseID);
    if (phase == phases_.end() || phase->PhaseType == Phase::checkpoint) throw Refusal("label_error");
    Stand(static_cast<std::size_t>(phase - phases_.begin()));
  }

  bool IsComplete() const { return state.currentPhaseType == Phase::complete; }
  void Tell(Player& player) const {
    QxPathOfTheAncients_RefreshStateMessage update;
    update.playerData = state;
    player.Push(update);
  }

  static bool IsThirdRankOpen(const Player& player) {
    return IsOpen(player.Data().gameDefs.GetOr("pota_rank3_timespan", ""), Now());
  }
  std::size_t Column(const Player& player) const {
    return PathNode::ColumnForRank(state.currentRank, IsThirdRankOpen(player));
  }

 private:
  /// Restores the phases after a restart of the realm. At the end of the path, `phase_` is their number.
  void GoOn(const GameData& data) {
    phases_ = PathPhase::PhasesOf(data, state.currentPathID);
    const auto phase = std::ranges::find(phases_, state.currentPhaseID, &PathPhase::PhaseID);
    phase_ = static_cast<std::size_t>(phase - phases_.begin());
  }

  bool IsDone(const PathNode& node) const {
    return std::ranges::any_of(state.nodeData,
                               [&](const auto& one) { return one.complete && one.nodeID == node.GlobalID(); });
  }

  /// Checkpoints grant their rewards and are left at once.
  void Enter(Player& player, std::size_t phase) {
    for (; phase < phases_.size() && phases_[phase].PhaseType == Phase::checkpoint; ++phase) {
      QxPathOfTheAncients_RewardMessage found;
      found.rewards = Grant(player, ReadRewards(phases_[phase].nodes.front().RewardsForRank[Column(player)]));
      player.Push(found);
    }
    Stand(phase);
  }

  void Stand(std::size_t phase) {
    phase_ = phase;
    state.nodeData.clear();
    const bool isEnd = phase == phases_.size();
    state.currentPhaseID = isEnd ? "complete" : phases_[phase].PhaseID;
    state.currentPhaseType = isEnd ? Phase::complete : phases_[phase].PhaseType;
  }

  DateTime week_;
  std::vector<PathPhase> phases_;
  std::size_t phase_ = 0;  // number of phases at the end of the path
};

std::int32_t PriceOf(const Player& player, const std::string& cost) {
  const auto price = ReadRewards(cost);
  const auto energy = static_cast<float>(price.empty() ? 0 : price.front().quantity);
  const auto saved = static_cast<float>(player.Perk(QxAccount_PerkType::POTACostReduce));
  return saved >= 1 ? 0 : TruncateToInt32(energy * (1 - saved));
}

QxMission_BeginPathOfTheAncientsBattleResponse Begin(const QxMission_BeginPathOfTheAncientsBattleRequest& ask,
                                                     Player& player) {
  using Response = QxMission_BeginPathOfTheAncientsBattleResponse;
  const Walk& walk = Walk::Of(player);
  const PathNode* node = walk.OpenNode(ask.nodeID);
  if (!node) return Refuse<Response>(QxMission_FailReasonCode::WorldMapNodeNotFound);
  const auto isSpent = [&](const QxGukey& hero) { return !walk.CanFight(hero); };
  if (ask.characterIDs.empty() || std::ranges::any_of(ask.characterIDs, isSpent))
    return Refuse<Response>(QxMission_FailReasonCode::EmptyCharacterList);
  const std::size_t column = walk.Column(player);
  const std::int32_t energy = OpenTicket(player, ask.nodeID).empty() ? PriceOf(player, node->CostForRank[column]) : 0;
  if (player.Balance("energy") < energy)
    return Refuse<Response>(QxMission_FailReasonCode::NotEnoughEnergy, "currency_not_enough_energy_message");
  Response answer;
  answer.missionInfo = IssueTicket(player, {.nodeKey = ask.nodeID,
                                            .mission = node->NodeMissionFilename,
                                            .level = node->NodeLevelForRank[column],
                                            .characterIDs = ask.characterIDs,
                                            .airshipID = ask.airshipID});
  player.Pay("energy", energy);
  Score(player, QxQuest_ObjectiveType::SpendEnergy, "energy", energy);
  return answer;
}

QxMission_MissionResultsResponse End(const QxMission_PathOfTheAncientsBattleResultsRequest& ask, Player& player) {
  auto& open = *player.Of<Tickets>().open;
  const auto ticket = open.find(ask.ticket.ToString());
  if (ticket == open.end())
    return Refuse<QxMission_MissionResultsResponse>(QxMission_FailReasonCode::InvalidTicketNumber,
                                                    "missionend_unknown_battle");
  const Battle battle = std::move(open.extract(ticket).mapped());
  Walk& walk = Walk::Of(player);
  const PathNode* node = walk.OpenNode(battle.nodeKey);  // null if another week has begun meanwhile

  QxMission_MissionResultsResponse answer;
  answer.result = ask.result;
  const bool isWon = ask.result == QxMission_MissionResult::Victory;
  if (isWon) {
    auto rewards = VictoryDrops(player, battle);
    if (node)
      for (Reward& reward : ReadRewards(node->RewardsForRank[walk.Column(player)]))
        rewards.push_back(std::move(reward));
    answer.rewards = Grant(player, rewards, 4 + battle.level / 3);
    Teach(player, battle.characterIDs, VictoryXp(player, battle), answer.rewards);
    Score(player, QxQuest_ObjectiveType::NodeDefeat, battle.nodeKey);
  }
  if (node)
    walk.OnFought(player, battle, isWon, ask.heroResults);
  else
    walk.Tell(player);
  return answer;
}

}  // namespace

void AnswerAncientPath(GameServer& server) {
  server.On<QxPathOfTheAncients_StateRequest>([](const auto&, Player& player) {
    QxPathOfTheAncients_RefreshStateResponse answer;
    answer.playerData = Walk::Of(player).state;
    return answer;
  });
  server.On<QxMission_BeginPathOfTheAncientsBattleRequest>(Begin);
  server.OnClaim<QxMission_PathOfTheAncientsBattleResultsRequest>(&QxMission_MissionResultsRequest::ticket, End);
  server.On<QxPathOfTheAncients_LoadFromCheckpointRequest>([](const auto&, Player& player) {
    Walk::Of(player).FallBack(player);
    return QxPathOfTheAncients_LoadFromCheckpointResponse();
  });
  server.On<QxPathOfTheAncients_ResetRequest>([](const auto&, Player& player) {
    Walk& walk = Walk::Of(player);
    const std::int32_t next = walk.state.currentRank + 1;
    if (!walk.IsComplete() || next > TopPathRank(player.Data(), Walk::IsThirdRankOpen(player)))
      throw Refusal("label_error");
    walk.Begin(player, next);
    return QxPathOfTheAncients_ResetResponse();
  });
  server.On<QxDebug_SetPOTAProgressRequest>([](const auto& ask, Player& player) {
    Walk& walk = Walk::Of(player);
    if (ask.pathID != walk.state.currentPathID) throw Refusal("label_error");
    walk.GoTo(ask.phaseID);
    walk.Tell(player);
    return QxDebug_SetPOTAProgressResponse();
  });
  server.On<QxPathOfTheAncients_DebugResetRequest>([](const auto&, Player& player) {
    Walk::Of(player).Begin(player, 1);
    return QxPathOfTheAncients_DebugResetResponse();
  });
}

}  // namespace corvane::realm
