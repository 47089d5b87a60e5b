#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <source_location>
#include <utility>

#include "foundation/Tracked.h"

namespace engine {

/// Something a routine can wait for. Asked once a step until it is ready; an error that it throws reaches the routine.
class Wait {
 public:
  virtual ~Wait() = default;
  virtual bool Ready() = 0;
  /// Asked first, and true when the routine need not even wait for the next step.
  virtual bool AtOnce() { return false; }
  /// Asked at the end of the step, not together with the other routines.
  virtual bool AtEndOfFrame() const { return false; }

  std::exception_ptr error;
};

namespace detail {

class RunningRoutine;  // one started routine with all that it awaits

/// What the running routine resumes next; null when it has ended. Routines hand on through here and never call each
/// other, so that long chains need no stack.
void GoOn(RunningRoutine& running, std::coroutine_handle<> next) noexcept;
/// What the innermost part of the running routine waits for.
void Suspend(RunningRoutine& running, std::coroutine_handle<> at, Wait& until) noexcept;

struct PromiseBase {
  std::coroutine_handle<> continuation;  // who awaits this routine
  std::exception_ptr error;
  RunningRoutine* running = nullptr;

  std::suspend_always initial_suspend() noexcept { return {}; }
  struct Final {
    bool await_ready() noexcept { return false; }
    template <class P>
    void await_suspend(std::coroutine_handle<P> self) noexcept {
      GoOn(*self.promise().running, self.promise().continuation);
    }
    void await_resume() noexcept {}
  };
  Final final_suspend() noexcept { return {}; }
  void unhandled_exception() noexcept { error = std::current_exception(); }
};

template <class T>
struct Promise : PromiseBase {
  std::optional<T> value;
  template <class U>
  void return_value(U&& v) {
    value.emplace(std::forward<U>(v));
  }
  T Take() { return std::move(*value); }
};

template <>
struct Promise<void> : PromiseBase {
  void return_void() {}
  void Take() {}
};

}  // namespace detail

/// Work over several frames, written as a coroutine. It begins when it is awaited or given to somebody who runs it
/// (`Component::Run`, `engine::Run`); then its first part runs at once. An error ends it and reaches who awaits it.
/// GCC 12 destroys twice what is made with braces inside a `co_await` expression. So a lambda that holds more than
/// pointers and numbers, or a struct with texts in it, gets a name first:
///   const auto arrived = [call] { return call->IsSet(); };
///   co_await Until(arrived);
template <class T = void>
class [[nodiscard]] RoutineOf {
 public:
  struct promise_type : detail::Promise<T> {
    RoutineOf get_return_object() { return RoutineOf(std::coroutine_handle<promise_type>::from_promise(*this)); }
  };

  RoutineOf(RoutineOf&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  RoutineOf& operator=(RoutineOf&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~RoutineOf() {
    if (handle_) handle_.destroy();
  }

  bool await_ready() const noexcept { return false; }
  template <class P>
  void await_suspend(std::coroutine_handle<P> caller) noexcept {
    handle_.promise().continuation = caller;
    handle_.promise().running = caller.promise().running;
    detail::GoOn(*handle_.promise().running, handle_);
  }
  T await_resume() {
    if (handle_.promise().error) std::rethrow_exception(handle_.promise().error);
    return handle_.promise().Take();
  }

 private:
  friend class detail::RunningRoutine;
  explicit RoutineOf(std::coroutine_handle<promise_type> handle) : handle_(handle) {}
  std::coroutine_handle<promise_type> handle_;
};
using Routine = RoutineOf<void>;

template <class W>
class Awaited;
namespace detail {
struct ConditionWait;
}

/// A started routine. Dropping the handle leaves it running.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool Running() const;
  void Stop();
  /// `co_await handle.Finished()`: when it has ended or was stopped.
  Awaited<detail::ConditionWait> Finished() const;

 private:
  friend class detail::RunningRoutine;
  std::weak_ptr<detail::RunningRoutine> running_;
};

/// Runs until it ends, is stopped, or the owner has gone; without an owner, until the driver ends. One that is stopped
/// while it runs, also by itself, still gets to its next wait. An error that ends it is reported from where it began.
RoutineHandle Run(Routine routine, const corvane::Tracked* owner = nullptr,
                  std::source_location where = std::source_location::current());

/// Awaits any Wait; the base of all that follow.
template <class W>
class Awaited {
 public:
  explicit Awaited(W wait) : wait_(std::move(wait)) {}
  bool await_ready() { return wait_.AtOnce(); }
  template <class P>
  void await_suspend(std::coroutine_handle<P> at) {
    detail::Suspend(*at.promise().running, at, wait_);
  }
  auto await_resume() {
    if (wait_.error) std::rethrow_exception(wait_.error);
    if constexpr (requires { wait_.Result(); }) return wait_.Result();
  }

 private:
  W wait_;
};

namespace detail {
struct FrameWait final : Wait {
  explicit FrameWait(bool endOfFrame);
  bool Ready() override;
  bool AtEndOfFrame() const override { return endOfFrame; }
  bool endOfFrame;
  std::uint64_t since;  // the frame in which the waiting began
};
struct TimeWait final : Wait {
  TimeWait(double seconds, bool scaled);
  bool Ready() override;
  double end;
  bool scaled;
};
struct ConditionWait final : Wait {
  explicit ConditionWait(std::function<bool()> condition) : condition(std::move(condition)) {}
  bool Ready() override { return condition(); }
  std::function<bool()> condition;
};
}  // namespace detail

inline Awaited<detail::FrameWait> NextFrame() { return Awaited(detail::FrameWait(false)); }
inline Awaited<detail::FrameWait> EndOfFrame() { return Awaited(detail::FrameWait(true)); }
/// In game time, which the time scale stretches.
inline Awaited<detail::TimeWait> Seconds(double seconds) { return Awaited(detail::TimeWait(seconds, true)); }
inline Awaited<detail::TimeWait> RealSeconds(double seconds) { return Awaited(detail::TimeWait(seconds, false)); }
template <class Condition>
Awaited<detail::ConditionWait> Until(Condition&& condition) {
  static_assert(std::is_lvalue_reference_v<Condition> || std::is_trivially_destructible_v<Condition>,
                "Name the lambda before the co_await: see RoutineOf");
  return Awaited(detail::ConditionWait(std::forward<Condition>(condition)));
}

/// A value that somebody will give later, on the main thread: the answer of a server, a finished download.
/// Copies share it. `co_await answer.Arrived()` gives it to a routine.
template <class T>
class Answer {
 public:
  void Set(T value) { *value_ = std::move(value); }
  bool IsSet() const { return value_->has_value(); }
  const T& Get() const { return **value_; }

  auto Arrived() const {
    struct AnswerWait final : Wait {
      explicit AnswerWait(std::shared_ptr<std::optional<T>> value) : value(std::move(value)) {}
      bool Ready() override { return value->has_value(); }
      bool AtOnce() override { return Ready(); }
      T Result() { return **value; }
      std::shared_ptr<std::optional<T>> value;
    };
    return Awaited(AnswerWait(value_));
  }

 private:
  std::shared_ptr<std::optional<T>> value_ = std::make_shared<std::optional<T>>();
};

/// Held while an answer from outside (a server, the web, a worker thread) is on its way, until it has been handed out
/// in the Connection phase. While one is held, skipped time waits for it. Any thread.
class OutsideWork {
 public:
  OutsideWork();
  static int Pending();
  /// Really waits that long, or until an answer came. False, at once, when none is pending that deserves more patience.
  static bool Await(double seconds);
  /// Really waits until one of them has ended, however long it took already, but no longer than that from now on.
  static void AwaitOne(double seconds);

 private:
  std::shared_ptr<void> hold_;
};

}  // namespace engine
