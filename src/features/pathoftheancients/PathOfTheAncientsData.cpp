#include "features/pathoftheancients/PathOfTheAncientsData.h"

#include <algorithm>

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "features/pathoftheancients/events.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "net/CommsManager.h"

namespace corvane {

using PhaseType = QxPathOfTheAncients_PhaseType;

void PathOfTheAncientsData::LocalPlayerDidLogin() {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxPathOfTheAncients_RefreshStateMessage>(
      [this](const auto& message) { setPlayerData(message.playerData); }));
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxPathOfTheAncients_RewardMessage>(
      [this](const auto& message) { rewards_.push_back(message.rewards); }));
  if (isKnown_) RequestState(TapShieldType::None);  // it may have changed before a reconnect
}

void PathOfTheAncientsData::setPlayerData(QxPathOfTheAncients_PlayerData playerData) {
  const bool wasOnIt = isKnown_ && playerData_.currentPhaseType != PhaseType::complete;
  playerData_ = std::move(playerData);
  phases_ = PathPhase::PhasesOf(GameData::Current(), playerData_.currentPathID);
  isKnown_ = true;

  completedCheckpoints_ = numCheckpoints_ = 0;
  const std::size_t current = PhaseIndex(playerData_.currentPhaseID);
  const bool isNowhere = current == phases_.size() && playerData_.currentPhaseID != "complete";
  for (std::size_t i = 0; i < phases_.size(); ++i) {
    if (phases_[i].PhaseType != PhaseType::checkpoint) continue;
    ++numCheckpoints_;
    if (i < current && !isNowhere) ++completedCheckpoints_;
  }
  EventManager::Fire(Updated());
  if (wasOnIt && playerData_.currentPhaseType == PhaseType::complete)
    EventManager::Fire(PathCompleted(playerData_.currentRank));
}

void PathOfTheAncientsData::RequestState(TapShieldType shield, std::function<void(bool success)> callback) {
  const auto take = [this, callback = std::move(callback)](ResponseResult, const auto* response) {
    const bool success = response && response->success;
    if (success) setPlayerData(response->playerData);
    if (callback) callback(success);
  };
  AskAcrossReconnects(*this, QxPathOfTheAncients_StateRequest(), {.shield = shield}, take);
}

bool PathOfTheAncientsData::IsActive() const {
  const Row schedule = GameData::Current().pathOfTheAncientsScheduleData.Find(GetCurrentPathID());
  return schedule && AreAnyTimesWithinTimespan(schedule.GetOr("activeTimespan", ""), false);
}

bool PathOfTheAncientsData::HasNextRank() const {
  return HasPassedAllCheckpoints() && GetCurrentRank() < TopPathRank(GameData::Current(), IsThirdPathRankOpen());
}

// --- nodes ---

std::size_t PathOfTheAncientsData::PhaseIndex(std::string_view phaseID) const {
  return static_cast<std::size_t>(std::ranges::find(phases_, phaseID, &PathPhase::PhaseID) - phases_.begin());
}

PathNodeState PathOfTheAncientsData::StateOf(const PathNode& node) const {
  const std::size_t current = PhaseIndex(GetCurrentPhaseID()), its = PhaseIndex(node.PhaseID);
  if (its < current || (its == current && node.PhaseType == PhaseType::checkpoint)) return PathNodeState::Passed;
  if (its > current) return PathNodeState::Locked;
  const auto isDone = [this](const PathNode& one) {
    return std::ranges::any_of(GetNodeData(), [id = one.GlobalID()](const QxPathOfTheAncients_NodeData& played) {
      return played.complete && played.nodeID == id;
    });
  };
  if (isDone(node)) return PathNodeState::Passed;
  if (node.PhaseType != PhaseType::survival) return PathNodeState::Open;
  // Nodes of survival phases open one after another.
  const auto& nodes = phases_[current].nodes;
  const auto next = std::ranges::find_if_not(nodes, isDone);
  return next != nodes.end() && next->NodeID == node.NodeID ? PathNodeState::Open : PathNodeState::Locked;
}

const PathNode* PathOfTheAncientsData::LastCheckpoint() const {
  const std::size_t current = PhaseIndex(GetCurrentPhaseID());
  if (current == 0 || phases_[current - 1].PhaseType != PhaseType::checkpoint) return nullptr;
  return &phases_[current - 1].nodes.front();
}

const PathNode* PathOfTheAncientsData::NextCheckpoint() const {
  for (std::size_t i = PhaseIndex(GetCurrentPhaseID()) + 1; i < phases_.size(); ++i)
    if (phases_[i].PhaseType == PhaseType::checkpoint) return &phases_[i].nodes.front();
  return nullptr;
}

std::unordered_map<QxGukey, float> PathOfTheAncientsData::HealthFractions() const {
  std::unordered_map<QxGukey, float> fractions;
  for (const QxPathOfTheAncients_NodeData& node : GetNodeData())
    for (const QxPathOfTheAncients_HeroData& hero : node.heroData) fractions[hero.heroID] = hero.healthFraction;
  return fractions;
}

// --- busy heroes ---

bool PathOfTheAncientsData::IsItemOccupied(const QxGukey& id) const {
  std::vector<QxGukey> ids;
  AddOccupiedItems(ids);
  return std::ranges::find(ids, id) != ids.end();
}

void PathOfTheAncientsData::AddOccupiedItems(std::vector<QxGukey>& ids) const {
  const PhaseType phase = playerData_.currentPhaseType;
  if (phase != PhaseType::split && phase != PhaseType::survival) return;
  for (const QxPathOfTheAncients_NodeData& node : playerData_.nodeData)
    for (const QxPathOfTheAncients_HeroData& hero : node.heroData)
      if (phase == PhaseType::split || hero.healthFraction <= 0) ids.push_back(hero.heroID);
}

PathOfTheAncientsData& Path() { return LocalPlayer().Get<PathOfTheAncientsData>(); }

}  // namespace corvane
