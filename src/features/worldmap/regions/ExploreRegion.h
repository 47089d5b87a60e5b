#pragma once

#include "features/worldmap/regions/BaseRiftRegion.h"

namespace corvane {

class QxTimedTask;

/// A rift, which heroes and an airship explore for a time.
class ExploreRegion : public BaseRiftRegion {
 public:
  using Record = QxWorldMap_ServerExploreRegion;
  void UpdateRegion(const Record& record);

  // --- its place on the board ---
  std::int32_t WorldMapLocation() const { return worldMapLocation_; }  ///< -1: none yet
  void SetWorldMapLocation(std::int32_t location);                     ///< once
  std::int32_t requestedZone = 0;                                      ///< where the server wants it; 0: anywhere
  /// The template of its picture; empty, which is reported, when it cannot be shown.
  std::string WorldViewPrefab() const;
  std::string RegionImage() const;
  std::string RegionAtlas() const;
  float GetWorldViewScale() const { return Cell(RegionTypeData(), "worldViewScale", 1.0f); }

  // --- its exploration ---
  /// Null while nobody explores it.
  const std::shared_ptr<QxTimedTask>& explorationTask() const { return explorationTask_; }
  /// When it will be gone; null for one that stays.
  const std::shared_ptr<QxTimedTask>& expirationTask() const { return expirationTask_; }
  bool IsExploring() const;
  bool CanBeExplored() const;
  bool IsReadyToExpire() const;

  void BeginExploringRegion(std::vector<QxGukey> participants);
  void CancelExploringRegion();
  void EnterExploredState();
  void ClaimExplorationRewards(std::int32_t level, const QxWorldMap_TimedTask& expiration);

  std::int64_t ExplorationSecondsTotalForHeroes() const;  ///< the same for every team
  std::int32_t ExplorationSpeedUpHardCurrencyCost() const;
  /// So little time is left that speeding it up is free.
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

/// A rarer rift with places of its own on the board.
class EpicRegion final : public ExploreRegion {};

}  // namespace corvane
