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

/// Where clients play: lets them in, and answers every request, if only with an empty success. On the loop only, but
/// for making it.
class GameServer {
 public:
  GameServer(Loop& loop, Players& players, const std::string& address, std::uint16_t port);
  void Open();
  const std::string& Address() const { return address_; }
  Players& GetPlayers() { return players_; }

  /// Answers requests of one class:
  ///
  ///   server.On<QxHero_LockHeroRequest>([](const QxHero_LockHeroRequest& ask, Player& player) {
  ///     QxHero_LockHeroResponse answer;
  ///     ...
  ///     return answer;
  ///   });
  ///
  /// An answer with a `failReasonStr` refuses, any other grants; a handler may also throw Refusal. It may return
  /// nothing when nobody waits, and leave out the player when the request may come before the login. A later handler
  /// replaces an earlier one. What changes for the player is pushed before the answer: the client looks at its account
  /// at once.
  ///
  /// Requests without a handler are granted as long as an empty answer does no harm.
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

  /// For what is granted but once: when the answer got lost the client asks again, and hears the same as before.
  /// `about` points to the key of what is granted, which no other grant has.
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
  /// As if the player had asked over a connection. Null when nobody waits for an answer; one with a `failReasonStr`
  /// refuses.
  Response Ask(Player& player, const QxNetMessageBase& request);

  /// Hears of every request of a player once it was dealt with, on the loop.
  std::function<void(const MessageClass& request, Player& player)> onAsked;

  /// Faults are used up in the order in which they were given.
  void Disturb(Fault fault) { faults_.push_back(std::move(fault)); }
  /// Nothing of that goes wrong any more. Gives how many faults nobody has met.
  std::size_t Calm() { return std::exchange(faults_, {}).size(); }
  /// To everybody who is logged in; the bytes as they are, also such as no message has.
  void Push(const QxNetMessageBase& message);
  void PushBytes(std::span<const std::uint8_t> bytes);
  /// The realm's time is so far from the clock's from now on. What falls due by that happens.
  void MoveTime(std::int32_t offsetSeconds);
  /// Ends every connection.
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
