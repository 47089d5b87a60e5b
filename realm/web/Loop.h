#pragma once

#include <functional>
#include <future>
#include <memory>
#include <thread>
#include <type_traits>

namespace corvane::realm {

/// The one thread on which a realm does everything: it waits on sockets and runs what is due, so that nothing in the
/// realm needs a lock.
class Loop {
 public:
  Loop();
  ~Loop();

  /// Ends the thread. What is done afterwards is done by the caller.
  void Stop();
  /// Runs what is due by now, as the thread does: for a caller who has stopped it and moves the clock.
  void RunDue();

  /// Any thread.
  void Post(std::function<void()> action);
  /// Runs the action on the loop, waits for it and returns what it gives or throws. Any thread.
  template <class F>
  auto Do(F&& action) -> std::invoke_result_t<F> {
    if (Here()) return action();
    std::packaged_task<std::invoke_result_t<F>()> task(std::forward<F>(action));
    auto result = task.get_future();
    Post([&task] { task(); });
    return result.get();
  }

  // --- on the loop only ---
  /// Calls back whenever the socket is ready for one of the events of poll(2). A second call replaces the first.
  void Watch(int socket, short events, std::function<void(short events)> ready);
  void Forget(int socket);
  /// In the time of the clock that client and realm share, which tests move on.
  void After(double seconds, std::function<void()> action);
  /// All that is still to come is due so much earlier.
  void Hurry(double seconds);

 private:
  bool Here() const;
  void Run();

  struct State;
  std::unique_ptr<State> state_;
  std::thread thread_;
};

}  // namespace corvane::realm
