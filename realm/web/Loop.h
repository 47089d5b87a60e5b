#pragma once

#include <functional>
#include <future>
#include <memory>
#include <thread>
#include <type_traits>

namespace corvane::realm {

/// The single thread of a realm. It waits for sockets and timers, so that nothing else in the realm needs locks.
class Loop {
 public:
  Loop();
  ~Loop();

  /// Ends the thread. Afterwards, the functions here run on the caller's thread.
  void Stop();
  /// Runs all timers that are due. For callers who have stopped the thread and skip time.
  void RunDue();

  /// Any thread.
  void Post(std::function<void()> action);
  /// Runs the action on the loop's thread, waits for it, and returns its result or exception. Any thread.
  template <class F>
  auto Do(F&& action) -> std::invoke_result_t<F> {
    if (Here()) return action();
    std::packaged_task<std::invoke_result_t<F>()> task(std::forward<F>(action));
    auto result = task.get_future();
    Post([&task] { task(); });
    return result.get();
  }

  // --- only on the loop's thread ---
  /// Calls `ready` whenever one of the events of poll(2) occurs. A second call for the same socket replaces the first.
  void Watch(int socket, short events, std::function<void(short events)> ready);
  void Forget(int socket);
  /// Uses the clock shared by client and realm, which tests can change.
  void After(double seconds, std::function<void()> action);
  /// Makes all waiting timers due this much earlier.
  void Hurry(double seconds);

 private:
  bool Here() const;
  void Run();

  struct State;
  std::unique_ptr<State> state_;
  std::thread thread_;
};

}  // namespace corvane::realm
