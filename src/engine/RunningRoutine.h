#pragma once

#include <optional>

#include "engine/Routine.h"

namespace engine::detail {

/// One started routine with all that it awaits. Only the frame driver and components use it directly.
class RunningRoutine : public std::enable_shared_from_this<RunningRoutine> {
 public:
  /// Running in two halves, for who must know the handle before the first part runs.
  static RoutineHandle Prepare(Routine routine, const corvane::Tracked* owner, std::source_location where);
  static void Begin(const RoutineHandle& handle);

  /// Resumes every routine whose wait is over.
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

  std::optional<Routine> routine_;  // holds the frames of all that it awaits, too
  std::source_location where_;      // it was begun
  bool owned_ = false;
  corvane::Tracked::Watch owner_;
  std::coroutine_handle<> next_;
  Wait* wait_ = nullptr;
  bool busy_ = false;  // its frames are on the stack and must not go
  bool stopped_ = false;
};

}  // namespace engine::detail
