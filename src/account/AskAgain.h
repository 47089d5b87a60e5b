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

/// Repeats the request if the connection was lost before the answer, and once if the answer did not come in time. The
/// server must answer a repeated request in the same way. The shield stays while the game reconnects, so that the
/// player cannot do something else meanwhile.
template <class Request>
engine::RoutineOf<Reply<typename Request::Response>> AskAcrossReconnects(Request request, RequestOptions options = {}) {
  const auto canAsk = [] { return Session::Current().TakesRequests(); };
  options.isRepeated = true;
  // Players who have waited for a whole minute are not asked to wait again.
  int triesLeft = options.timeout <= RequestOptions().timeout ? 2 : 1;
  while (true) {
    if (!canAsk()) co_await engine::Until(canAsk);
    const auto reply = co_await CommsManager::Instance().Request(request, options);
    if (reply || (reply.result == ResponseResult::FAILURE && --triesLeft == 0)) co_return reply;
  }
}

/// For callbacks, which receive the result and the response, or null. They are not called if the owner is gone.
template <class Request, class Take>
void AskAcrossReconnects(const Tracked& owner, Request request, RequestOptions options, Take take) {
  const auto ask = [](Request request, RequestOptions options, Take take) -> engine::Routine {
    const auto reply = co_await AskAcrossReconnects(std::move(request), options);
    take(reply.result, reply.response.get());
  };
  engine::Run(ask(std::move(request), options, std::move(take)), &owner);
}

}  // namespace corvane
