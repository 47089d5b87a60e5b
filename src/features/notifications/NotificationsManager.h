#pragma once

#include <array>
#include <deque>
#include <memory>
#include <set>
#include <typeindex>
#include <vector>

#include "account/FeatureManager.h"
#include "foundation/EventManager.h"
#include "protocol/QxNetMessageBase.h"

namespace corvane {

/// High priority is shown first.
enum class NotificationsPriority : std::int32_t { High, Normal, Low };

/// Keeps notifications while the player is busy, until there is time to show them. Belongs to the account.
///
///   LocalPlayer().Get<ClientNotificationsManager>().AddNotif(std::make_shared<AutoShowStoryConvoEvent>(quest, convo));
template <class T>
class NotificationsManager : public FeatureManager {
 public:
  using Notif = std::shared_ptr<const T>;
  /// Matches exact classes, not derived ones.
  using Kinds = std::set<std::type_index>;

  virtual void AddNotif(Notif notif) { AddNotifWithPriority(std::move(notif), NotificationsPriority::Normal); }
  void AddNotifWithPriority(Notif notif, NotificationsPriority priority) {
    Queue(priority).push_back(std::move(notif));
  }

  /// Removes and returns the oldest notification with the highest priority, or null.
  Notif NextNotif() {
    return TakeFirst([](const T&) { return true; });
  }
  Notif NextNotifWithType(const Kinds& types) {
    return TakeFirst([&](const T& notif) { return Is(notif, types); });
  }
  /// Ignores notifications with a lower priority than `least`.
  template <class Accepts>
  Notif NextNotifThat(Accepts accepts, NotificationsPriority least = NotificationsPriority::Low) {
    return TakeFirst(accepts, least);
  }
  /// Removes and returns all matching notifications by priority. Within a priority, the newest comes first.
  std::vector<Notif> AllNotifsWithTypes(const Kinds& types) {
    std::vector<Notif> found;
    for (auto& queue : queues_) {
      for (auto notif = queue.rbegin(); notif != queue.rend(); ++notif)
        if (Is(**notif, types)) found.push_back(*notif);
      std::erase_if(queue, [&](const Notif& notif) { return Is(*notif, types); });
    }
    return found;
  }
  void ClearNotifsWithTypes(const Kinds& types) { AllNotifsWithTypes(types); }

 protected:
  std::deque<Notif>& Queue(NotificationsPriority priority) { return queues_[static_cast<std::size_t>(priority)]; }

 private:
  static bool Is(const T& notif, const Kinds& types) { return types.contains(typeid(notif)); }

  template <class Accepts>
  Notif TakeFirst(Accepts accepts, NotificationsPriority least = NotificationsPriority::Low) {
    for (std::size_t i = 0; i <= static_cast<std::size_t>(least); ++i)
      for (auto notif = queues_[i].begin(); notif != queues_[i].end(); ++notif)
        if (accepts(**notif)) {
          const Notif found = std::move(*notif);
          queues_[i].erase(notif);
          return found;
        }
    return nullptr;
  }

  std::array<std::deque<Notif>, 3> queues_;  // by priority, oldest first
};

/// Notifications of the client itself.
class ClientNotificationsManager final : public NotificationsManager<EventManagerEvent> {
 public:
  explicit ClientNotificationsManager(ClientAccountData&) {}
  void Start(const LoginAccountData& login) override;
};

/// Notifications of the server. Keeps only the newest ones of normal priority.
class ServerNotificationsManager final : public NotificationsManager<QxNetMessageBase> {
 public:
  static constexpr std::size_t MAX_SERVER_NOTIFS = 3;  ///< the newest one comes on top of these

  explicit ServerNotificationsManager(ClientAccountData& account) : account_(account) {}
  void LocalPlayerDidLogin() override;
  void AddNotif(Notif notif) override {
    auto& plain = Queue(NotificationsPriority::Normal);
    if (plain.size() > MAX_SERVER_NOTIFS) plain.pop_front();
    NotificationsManager::AddNotif(std::move(notif));
  }

 private:
  template <class Message>
  void Keep();
  const ClientAccountData& account_;
};

}  // namespace corvane
