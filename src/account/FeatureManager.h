#pragma once

#include <algorithm>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"
#include "foundation/Tracked.h"

namespace corvane {

class ClientAccountData;
class InventoryItem;
class QxAccount_PlayerSummary;
struct LoginAccountData;

/// What can keep heroes and airships busy.
enum class BusyContext : std::int32_t {
  None,
  RiftExploreMission,
  GuildWar,
  GuildWar2,
  PathOfTheAncients,
  CorvaneRaid,
  ArenaRaid,
  Any,
};

/// A feature's part of the account: quests, friends, the world map. It is made with the account and ends with it, and
/// is found by its class: `LocalPlayer().Get<QuestManager>()`.
class FeatureManager : public Tracked {
 public:
  /// Makes one: `FeatureManager::Make<QuestManager>`.
  using Maker = std::unique_ptr<FeatureManager> (*)(ClientAccountData& account);
  template <class T>
  static std::unique_ptr<FeatureManager> Make(ClientAccountData& account) {
    return std::make_unique<T>(account);
  }
  /// Features name theirs at the start. The player's account gets one of each, in that order.
  template <class T>
  static void Add() {
    if (std::ranges::find(all_, &Make<T>) == all_.end()) all_.push_back(&Make<T>);
  }
  static std::span<const Maker> All() { return all_; }

  virtual ~FeatureManager() = default;

  /// Once, when the rest of the account stands: it takes its share of what the login has brought.
  virtual void Start(const LoginAccountData&) {}
  /// The player is logged in, for the first time or again after the connection was lost.
  virtual void LocalPlayerDidLogin() {}
  virtual void LocalPlayerDidLogout() {}
  /// The account is no longer used: what runs must stop.
  virtual void Shutdown() {}

  // --- who is busy ---
  virtual BusyContext OccupiesItemsIn() const { return BusyContext::None; }
  bool Keeps(BusyContext context) const {  ///< busy in it
    const BusyContext its = OccupiesItemsIn();
    return its != BusyContext::None && (context == BusyContext::Any || context == its);
  }
  virtual bool IsItemOccupied(const QxGukey&) const { return false; }
  virtual void AddOccupiedItems(std::vector<QxGukey>&) const {}

  /// Takes a new item of a kind that the feature keeps; false for all others.
  virtual bool TakeItem(const std::shared_ptr<InventoryItem>&) { return false; }

  /// The player's friends, from whoever knows them.
  virtual void AddFriends(std::vector<QxAccount_PlayerSummary>&) const {}

 protected:
  /// Keeps a subscription until the logout.
  void WhileLoggedIn(Subscription subscription) { whileLoggedIn_.push_back(std::move(subscription)); }

 private:
  friend class ClientAccountData;
  static inline std::vector<Maker> all_;
  std::vector<Subscription> whileLoggedIn_;
};

}  // namespace corvane
