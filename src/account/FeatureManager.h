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

/// Activities that occupy heroes and airships.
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

/// A feature's part of the account, such as quests, friends or the world map. It has the lifetime of the account and is
/// found by class: `LocalPlayer().Get<QuestManager>()`.
class FeatureManager : public Tracked {
 public:
  /// Creates a manager: `FeatureManager::Make<QuestManager>`.
  using Maker = std::unique_ptr<FeatureManager> (*)(ClientAccountData& account);
  template <class T>
  static std::unique_ptr<FeatureManager> Make(ClientAccountData& account) {
    return std::make_unique<T>(account);
  }
  /// Registers the manager of a feature at the start of the program. Accounts create them in this order.
  template <class T>
  static void Add() {
    if (std::ranges::find(all_, &Make<T>) == all_.end()) all_.push_back(&Make<T>);
  }
  static std::span<const Maker> All() { return all_; }

  virtual ~FeatureManager() = default;

  /// Called once, after the rest of the account is complete. Takes the feature's part of the login data.
  virtual void Start(const LoginAccountData&) {}
  /// Called after the login and after each reconnect.
  virtual void LocalPlayerDidLogin() {}
  virtual void LocalPlayerDidLogout() {}
  /// Called before the account is destroyed. Must stop running work.
  virtual void Shutdown() {}

  // --- busy items ---
  virtual BusyContext OccupiesItemsIn() const { return BusyContext::None; }
  bool Keeps(BusyContext context) const {  ///< true if this manager occupies items in the context
    const BusyContext its = OccupiesItemsIn();
    return its != BusyContext::None && (context == BusyContext::Any || context == its);
  }
  virtual bool IsItemOccupied(const QxGukey&) const { return false; }
  virtual void AddOccupiedItems(std::vector<QxGukey>&) const {}

  /// Takes a new item if the feature owns items of its kind. Otherwise returns false.
  virtual bool TakeItem(const std::shared_ptr<InventoryItem>&) { return false; }

  /// Adds the player's friends if this feature knows them.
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
