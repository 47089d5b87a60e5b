#pragma once

#include <optional>

#include "engine/Routine.h"

namespace engine::detail {

/// A started routine with everything it awaits. Used directly only by the driver and by components.
class RunningRoutine : public std::enable_shared_from_this<RunningRoutine> {
 public:
  /// Creates the handle without running the first part, for callers that need it before.
  static RoutineHandle Prepare(Routine routine, const corvane::Tracked* owner, std::source_location where);
  static void Begin(const RoutineHandle& handle);

  /// Resumes all routines whose condition is met.
  static void ResumeAll(bool endOfFrame);
  static void StopAll();

  RunningRoutine(Routine routine, std::source_location where) : routine_(std::move(routine)), where_(where) {}
  bool Running() const { return routine_.has_value() && !stopped_; }
  void Stop();

 private:
  friend void GoOn(RunningRoutine& running, std::coroutine_handle<> next) noexcept;
  friend void Suspend(RunningRoutine& running, std::coroutine_handle<> at, Wait& until) noexcept;
  void Ask(bool endOfFrame);
  bool TakeAnswer();
  void Advance();
  void Finish();

  std::optional<Routine> routine_;  // also owns the routines that it awaits
  std::source_location where_;      // place where it was started
  bool owned_ = false;
  corvane::Tracked::Watch owner_;
  std::coroutine_handle<> next_;
  Wait* wait_ = nullptr;
  bool busy_ = false;  // true while it runs and must not be destroyed
  bool stopped_ = false;
};

}  // namespace engine::detail
