#pragma once

#include <functional>

#include "engine/Routine.h"
#include "net/CommsManager.h"
#include "session/Session.h"

namespace corvane {

/// Calls `ask` after ten seconds if the owner still exists and the player is logged in. For data that is otherwise
/// requested only at the next login.
inline void AskAgainLater(const Tracked& owner, std::function<void()> ask) {
  const auto later = [](std::function<void()> ask) -> engine::Routine {
    co_await engine::RealSeconds(10);
    if (Session::Current().LoggedIn()) ask();
  };
  engine::Run(later(std::move(ask)), &owner);
}

/// Repeats the request after each reconnect. The server must answer a repeated request in the same way.
template <class Request>
engine::RoutineOf<Reply<typename Request::Response>> AskAcrossReconnects(Request request, RequestOptions options = {}) {
  const auto isLoggedIn = [] { return Session::Current().LoggedIn(); };
  for (;;) {
    if (!isLoggedIn()) co_await engine::Until(isLoggedIn);
    const auto reply = co_await CommsManager::Instance().Request(request, options);
    if (reply.result != ResponseResult::CANCELLED) co_return reply;
  }
}

}  // namespace corvane
