#include "features/pathoftheancients/PathOfTheAncientsData.h"

#include <algorithm>

#include "net/CommsManager.h"

namespace corvane {

using PhaseType = QxPathOfTheAncients_PhaseType;

void PathOfTheAncientsData::LocalPlayerDidLogin() {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<QxPathOfTheAncients_RefreshStateMessage>(
      [this](const auto& message) { setPlayerData(message.playerData); }));
}

void PathOfTheAncientsData::setPlayerData(QxPathOfTheAncients_PlayerData playerData) {
  playerData_ = std::move(playerData);
  isKnown_ = true;
  completedCheckpoints_ = numCheckpoints_ = 0;
  if (playerData_.currentPathID.empty()) return;

  bool isReached = false;
  for (const PathPhase& phase : PathPhase::PhasesOf(playerData_.currentPathID)) {
    isReached |= phase.PhaseID == playerData_.currentPhaseID;
    if (phase.PhaseType != PhaseType::checkpoint) continue;
    ++numCheckpoints_;
    if (!isReached) ++completedCheckpoints_;
  }
  if (!isReached && playerData_.currentPhaseID != "complete") completedCheckpoints_ = 0;
}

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

}  // namespace corvane
