#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "account/FeatureManager.h"
#include "protocol/corvaneraids.h"

namespace corvane {

/// The player's state in the guild's boss raids: bounties, heroes resting after an attack, and the current boss.
/// Follows the server's updates and tells the player when a boss is defeated.
class CorvaneRaidManager final : public FeatureManager {
 public:
  /// Fired when the state has changed.
  struct Updated : EventManagerEvent {};

  explicit CorvaneRaidManager(ClientAccountData& account) : account_(account) {}
  void LocalPlayerDidLogin() override;

  // --- state: empty until received; bounties and tasks are sorted by quality, best first ---
  bool HasData() const { return hasData_; }
  const std::vector<QxItem_RaidBountyItem>& Bounties() const { return state_.bounties; }
  const std::vector<QxCorvaneRaid_RaidTask>& Tasks() const { return state_.tasks; }
  /// Returns a boss without a `raidId` if there is none.
  const QxCorvaneRaid_RaidBoss& CurrentBoss() const { return state_.currentBoss; }
  std::int32_t MaxBounties() const { return state_.maxBounties; }
  /// Counts unused bounties and those in use.
  std::int32_t CurrentBounties() const { return static_cast<std::int32_t>(Bounties().size() + Tasks().size()); }
  bool CanSummonMoreBounties() const { return CurrentBounties() < MaxBounties(); }
  bool HasBounty(const QxGukey& uid) const;
  bool HasCompletedBoss(std::string_view raidID) const;
  bool HasATaskReadyToClaim() const;

  /// Calls back in any case. After a success, the state is already updated.
  void RequestState(std::function<void(bool success)> callback = nullptr);
  /// Ends the task, which frees its heroes even if they are still resting.
  void ClearTask(const QxCorvaneRaid_RaidTask& task);
  /// Passes the bosses in the order of their floors, or null if the request failed.
  void GetRaidBosses(std::function<void(const std::vector<QxCorvaneRaid_RaidBoss>* bosses)> callback) const;

  /// Delays messages about defeated bosses while the returned object exists, so that the result of an attack can be
  /// shown first.
  [[nodiscard]] std::shared_ptr<void> HoldKills();
  static void OnBossKill_Event(const QxCorvaneRaid_OnBossKillMessage& msg);

  // Resting heroes are only unavailable for boss raids.
  BusyContext OccupiesItemsIn() const override { return BusyContext::CorvaneRaid; }
  bool IsItemOccupied(const QxGukey& id) const override;
  void AddOccupiedItems(std::vector<QxGukey>& ids) const override;

 private:
  template <class State>
  void OnServerUpdate(const State& state);
  void TellKills();

  const ClientAccountData& account_;
  QxCorvaneRaid_PlayerStateMessage state_;
  bool hasData_ = false;
  std::vector<QxCorvaneRaid_OnBossKillMessage> kills_;  // not shown yet
  std::weak_ptr<void> killsHeld_;
};

}  // namespace corvane
