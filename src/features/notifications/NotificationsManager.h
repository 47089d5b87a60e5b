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

/// Who comes first.
enum class NotificationsPriority : std::int32_t { High, Normal, Low };

/// What happened while the player was busy with something else, kept until there is time to show it. It ends with the
/// account.
///
///   LocalPlayer().Get<ClientNotificationsManager>().AddNotif(std::make_shared<AutoShowStoryConvoEvent>(quest, convo));
template <class T>
class NotificationsManager : public FeatureManager {
 public:
  using Notif = std::shared_ptr<const T>;
  /// Exactly these classes: who derives from them is another kind.
  using Kinds = std::set<std::type_index>;

  virtual void AddNotif(Notif notif) { AddNotifWithPriority(std::move(notif), NotificationsPriority::Normal); }
  void AddNotifWithPriority(Notif notif, NotificationsPriority priority) {
    Queue(priority).push_back(std::move(notif));
  }

  /// The oldest of the first priority that has any, which leaves the queue; null when there is none.
  Notif NextNotif() {
    return TakeFirst([](const T&) { return true; });
  }
  Notif NextNotifWithType(const Kinds& types) {
    return TakeFirst([&](const T& notif) { return Is(notif, types); });
  }
  /// Ignores what has a lower priority than `least`.
  template <class Accepts>
  Notif NextNotifThat(Accepts accepts, NotificationsPriority least = NotificationsPriority::Low) {
    return TakeFirst(accepts, least);
  }
  /// All of them leave the queue: by priority, the newest first.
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

  std::array<std::deque<Notif>, 3> queues_;  // by priority, the oldest first
};

/// What the client itself found out.
class ClientNotificationsManager final : public NotificationsManager<EventManagerEvent> {
 public:
  explicit ClientNotificationsManager(ClientAccountData&) {}
  void Start(const LoginAccountData& login) override;
};

/// What the server told. Of plain notifications only the newest are kept.
class ServerNotificationsManager final : public NotificationsManager<QxNetMessageBase> {
 public:
  static constexpr std::size_t MAX_SERVER_NOTIFS = 3;  ///< there can be one more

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
