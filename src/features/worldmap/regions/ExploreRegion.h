#pragma once

#include "features/worldmap/regions/BaseRiftRegion.h"

namespace corvane {

class QxTimedTask;

/// A rift that heroes and an airship can explore.
class ExploreRegion : public BaseRiftRegion {
 public:
  using Record = QxWorldMap_ServerExploreRegion;
  void UpdateRegion(const Record& record);

  // --- place on the board ---
  std::int32_t WorldMapLocation() const { return worldMapLocation_; }  ///< -1 if it has none yet
  void SetWorldMapLocation(std::int32_t location);                     ///< can only be set once
  std::int32_t requestedZone = 0;                                      ///< zone requested by the server; 0 allows any
  /// Returns the template of its picture. Reports errors and returns an empty text.
  std::string WorldViewPrefab() const;
  std::string RegionImage() const;
  std::string RegionAtlas() const;
  float GetWorldViewScale() const { return Cell(RegionTypeData(), "worldViewScale", 1.0f); }

  // --- exploration ---
  /// Null if there is none.
  const std::shared_ptr<QxTimedTask>& explorationTask() const { return explorationTask_; }
  /// Ends when the rift disappears. Null for permanent ones.
  const std::shared_ptr<QxTimedTask>& expirationTask() const { return expirationTask_; }
  bool IsExploring() const;
  bool CanBeExplored() const;
  bool IsReadyToExpire() const;

  void BeginExploringRegion(std::vector<QxGukey> participants);
  void CancelExploringRegion();
  void EnterExploredState();
  void ClaimExplorationRewards(std::int32_t level, const QxWorldMap_TimedTask& expiration);

  std::int64_t ExplorationSecondsTotalForHeroes() const;  ///< does not depend on the team
  std::int32_t ExplorationSpeedUpHardCurrencyCost() const;
  /// Below this remaining time, finishing the exploration is free.
  std::int32_t ExplorationSpeedUpThresholdSeconds() const;

  std::int32_t GetNodeCount() const override { return 0; }
  std::int32_t CurrencyCostForNodeKey(std::string_view nodeKey) const override;
  bool ShowExtraButtons(std::string_view nodeKey) const override;
  void GetOccupiedItemIDs(std::vector<QxGukey>& ids) const override;

 protected:
  void SetExpirationTask(const QxWorldMap_TimedTask& record);

 private:
  std::string TypeText(const char* column, const char* ifMissing) const;

  std::int32_t worldMapLocation_ = -1;
  std::shared_ptr<QxTimedTask> explorationTask_, expirationTask_;
};

/// A rare rift with its own places on the board.
class EpicRegion final : public ExploreRegion {};

}  // namespace corvane
