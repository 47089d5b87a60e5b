#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <utility>

#include "protocol/base.h"
#include "realm/game/EnetDoor.h"
#include "realm/game/Fault.h"
#include "realm/game/Players.h"
#include "realm/game/TcpDoor.h"

namespace corvane::realm {

/// Accepts logins and answers all requests of clients. Only for the loop's thread, except for the constructor.
class GameServer {
 public:
  GameServer(Loop& loop, Players& players, const std::string& address, std::uint16_t port);
  void Open();
  const std::string& Address() const { return address_; }
  Players& GetPlayers() { return players_; }

  /// Sets the handler for requests of one class:
  ///
  ///   server.On<QxHero_LockHeroRequest>([](const QxHero_LockHeroRequest& ask, Player& player) {
  ///     QxHero_LockHeroResponse answer;
  ///     ...
  ///     return answer;
  ///   });
  ///
  /// An answer with a `failReasonStr` is a refusal. Handlers can also throw Refusal. Handlers return nothing if the
  /// request has no answer, and omit the player if it is allowed before the login. Later handlers replace earlier ones.
  /// Push changes before returning the answer, because the client reads its account immediately.
  ///
  /// Requests without a handler get an empty success if that is harmless.
  template <class Request, class Handler>
  void On(Handler handler) {
    constexpr bool beforeLogin = std::is_invocable_v<Handler, const Request&>;
    handlers_[Request().TypeId()] = {beforeLogin, [handler](const QxNetMessageBase& message, Player* player) {
                                       const auto& ask = static_cast<const Request&>(message);
                                       if constexpr (beforeLogin)
                                         return Answer([&] { return handler(ask); });
                                       else
                                         return Answer([&] { return handler(ask, *player); });
                                     }};
  }

  /// For rewards that are granted only once. If the answer was lost, the client asks again and gets the same answer.
  /// `about` points to the member with the unique key of the reward.
  template <class Request, class Owner, class Key, class Handler>
  void OnClaim(Key Owner::*about, Handler handler) {
    using Given = std::invoke_result_t<Handler, const Request&, Player&>;
    struct Last {
      Key about;
      Given answer;
    };
    On<Request>([about, handler](const Request& ask, Player& player) {
      auto& last = *player.Of<Fleeting<std::optional<Last>>>();
      const bool isKnown = last && last->about == ask.*about;
      try {
        Given answer = handler(ask, player);
        if (answer.failReasonStr.empty())
          last.emplace(Last{ask.*about, answer});
        else if (isKnown)
          return last->answer;
        return answer;
      } catch (const Refusal&) {
        if (!isKnown) throw;
        return last->answer;
      }
    });
  }

  using Response = std::unique_ptr<QxServerResponse>;
  /// Executes a request of the player without a connection. Returns null if the request has no answer. An answer with a
  /// `failReasonStr` is a refusal.
  Response Ask(Player& player, const QxNetMessageBase& request);

  /// Called after each request of a player.
  std::function<void(const MessageClass& request, Player& player)> onAsked;

  /// Faults take effect in the order in which they were added.
  void Disturb(Fault fault) { faults_.push_back(std::move(fault)); }
  /// Removes all faults. Returns the number of unused ones.
  std::size_t Calm() { return std::exchange(faults_, {}).size(); }
  /// Sends a message to all players who are logged in. `PushBytes` can also send invalid data.
  void Push(const QxNetMessageBase& message);
  void PushBytes(std::span<const std::uint8_t> bytes);
  /// Sets the offset of the realm's time from the clock. Everything that is due by then happens.
  void MoveTime(std::int32_t offsetSeconds);
  /// Moves the realm's time on if the device's clock shows less than this earlier time. Otherwise raids and offers
  /// would wait for days after the clock was corrected.
  void GoOnFrom(DateTime clock);
  /// Closes all connections.
  void HangUp();

 private:
  struct Handler {
    bool beforeLogin;
    std::function<Response(const QxNetMessageBase&, Player*)> answer;
  };

  template <class F>
  static Response Answer(F&& handle) {
    using Given = std::invoke_result_t<F>;
    if constexpr (std::is_void_v<Given>) {
      handle();
      return nullptr;
    } else {
      return std::make_unique<Given>(handle());
    }
  }

  void Receive(const std::shared_ptr<Link>& link, const QxNetMessageBase& message);
  std::optional<Fault> TakeFault(const QxNetMessageBase& request);
  Response Handle(const std::shared_ptr<Link>& link, const QxNetMessageBase& message);
  void LogIn(const std::shared_ptr<Link>& link, const QxGukey& id);

  Loop& loop_;
  Players& players_;
  std::string address_;
  std::unordered_map<std::uint16_t, Handler> handlers_;
  std::list<Fault> faults_;
  TcpDoor tcp_;
  EnetDoor enet_;
};

}  // namespace corvane::realm
