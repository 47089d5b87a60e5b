#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "account/FeatureManager.h"
#include "protocol/corvaneraids.h"

namespace corvane {

/// Where the player stands in the guild's hunt: bounties, the heroes that rest after an attack, and the boss. It
/// follows the server, and tells at once when a boss has fallen.
class CorvaneRaidManager final : public FeatureManager {
 public:
  /// The state has changed.
  struct Updated : EventManagerEvent {};

  explicit CorvaneRaidManager(ClientAccountData& account) : account_(account) {}
  void LocalPlayerDidLogin() override;

  // --- the state: nothing before the server has told it; bounties and tasks stand with the best quality first ---
  bool HasData() const { return hasData_; }
  const std::vector<QxItem_RaidBountyItem>& Bounties() const { return state_.bounties; }
  const std::vector<QxCorvaneRaid_RaidTask>& Tasks() const { return state_.tasks; }
  const QxCorvaneRaid_RaidBoss& CurrentBoss() const { return state_.currentBoss; }  ///< no raidId: none
  std::int32_t MaxBounties() const { return state_.maxBounties; }
  /// Held, and in use.
  std::int32_t CurrentBounties() const { return static_cast<std::int32_t>(Bounties().size() + Tasks().size()); }
  bool CanSummonMoreBounties() const { return CurrentBounties() < MaxBounties(); }
  bool HasBounty(const QxGukey& uid) const;
  bool HasCompletedBoss(std::string_view raidID) const;
  bool HasATaskReadyToClaim() const;

  /// Calls back in any case, after the state was taken over.
  void RequestState(std::function<void(bool success)> callback = nullptr);
  /// Heroes who rest are called back, or those who have rested set free.
  void ClearTask(const QxCorvaneRaid_RaidTask& task);
  /// In the order of their floors; null when the server did not answer.
  void GetRaidBosses(std::function<void(const std::vector<QxCorvaneRaid_RaidBoss>* bosses)> callback) const;

  /// While it is kept, the player hears of no boss that has fallen: the result of an own attack comes first.
  [[nodiscard]] std::shared_ptr<void> HoldKills();
  static void OnBossKill_Event(const QxCorvaneRaid_OnBossKillMessage& msg);

  // Heroes rest for the hunt only.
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
  std::vector<QxCorvaneRaid_OnBossKillMessage> kills_;  // not told yet
  std::weak_ptr<void> killsHeld_;
};

}  // namespace corvane
