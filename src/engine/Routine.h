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

/// A condition that a routine awaits. Checked once per step. Errors are passed on to the routine.
class Wait {
 public:
  virtual ~Wait() = default;
  virtual bool Ready() = 0;
  /// Checked first. True lets the routine continue without waiting for the next step.
  virtual bool AtOnce() { return false; }
  /// True for conditions that are checked at the end of the step.
  virtual bool AtEndOfFrame() const { return false; }

  std::exception_ptr error;
};

namespace detail {

class RunningRoutine;  // a started routine with everything it awaits

/// Sets the part that the routine resumes next, or null if it has ended. Parts continue through this function instead
/// of calling each other, so that long chains do not use the stack.
void GoOn(RunningRoutine& running, std::coroutine_handle<> next) noexcept;
/// Stores the condition that the routine awaits.
void Suspend(RunningRoutine& running, std::coroutine_handle<> at, Wait& until) noexcept;

struct PromiseBase {
  std::coroutine_handle<> continuation;  // the routine that awaits this one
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

/// Work over several frames, written as a coroutine. It starts when it is awaited or passed to `Component::Run` or
/// `engine::Run`, and then runs its first part immediately. An error ends it and is passed on to the awaiting routine.
///
/// GCC 12 destroys objects twice that are created with braces inside a `co_await` expression. Lambdas that capture more
/// than pointers and numbers, and structs with texts, need a name first:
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

/// A started routine. Destroying the handle does not stop it.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool Running() const;
  void Stop();
  /// `co_await handle.Finished()` waits until the routine has ended or was stopped.
  Awaited<detail::ConditionWait> Finished() const;

 private:
  friend class detail::RunningRoutine;
  std::weak_ptr<detail::RunningRoutine> running_;
};

/// Runs the routine until it ends, is stopped, or its owner is destroyed. Without an owner it ends with the driver. A
/// routine that is stopped while it runs continues to its next wait. Errors are reported with the place of this call.
RoutineHandle Run(Routine routine, const corvane::Tracked* owner = nullptr,
                  std::source_location where = std::source_location::current());

/// Base of all conditions for `co_await`.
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
  std::uint64_t since;  // frame in which the wait started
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
/// In game time, which the time scale affects.
inline Awaited<detail::TimeWait> Seconds(double seconds) { return Awaited(detail::TimeWait(seconds, true)); }
inline Awaited<detail::TimeWait> RealSeconds(double seconds) { return Awaited(detail::TimeWait(seconds, false)); }
template <class Condition>
Awaited<detail::ConditionWait> Until(Condition&& condition) {
  static_assert(std::is_lvalue_reference_v<Condition> || std::is_trivially_destructible_v<Condition>,
                "Name the lambda before the co_await: see RoutineOf");
  return Awaited(detail::ConditionWait(std::forward<Condition>(condition)));
}

/// A value that arrives later on the main thread, such as a server's answer or a finished download. Copies share it.
/// Routines use `co_await answer.Arrived()`.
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

/// Exists while an answer from outside is pending, until the Connection phase has passed it on. Examples are servers,
/// the web and worker threads. Skipped time waits for these answers. Any thread.
class OutsideWork {
 public:
  OutsideWork();
  static int Pending();
  /// Waits in real time for this long or until an answer arrives. Returns false immediately if no answer is worth
  /// waiting for.
  static bool Await(double seconds);
  /// Waits in real time until one of the answers arrives, at most for this long.
  static void AwaitOne(double seconds);

 private:
  std::shared_ptr<void> hold_;
};

}  // namespace engine
