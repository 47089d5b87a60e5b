/*
 * Runs coroutines step by step on behalf of the driver. Run registers a routine and executes it up
 * to its first wait; ResumeAll then checks the waits in each step and continues those that are
 * ready. Parts of a routine only record what comes next, and the loop in Advance resumes them.
 */
#include "engine/Routine.h"

#include "engine/Driver.h"
#include "engine/RunningRoutine.h"
#include "foundation/Logger.h"

namespace engine {
namespace detail {
namespace {

std::vector<std::shared_ptr<RunningRoutine>> routines;

}  // namespace

void GoOn(RunningRoutine& running, std::coroutine_handle<> next) noexcept { running.next_ = next; }

void Suspend(RunningRoutine& running, std::coroutine_handle<> at, Wait& until) noexcept {
  running.next_ = at;
  running.wait_ = &until;
}

RoutineHandle RunningRoutine::Prepare(Routine routine, const corvane::Tracked* owner, std::source_location where) {
  const auto running = std::make_shared<RunningRoutine>(std::move(routine), where);
  running->routine_->handle_.promise().running = running.get();
  running->next_ = running->routine_->handle_;
  if (owner) running->owner_ = owner->Life();
  // Tells a routine without an owner from one whose owner is destroyed, since `owner_` counts as
  // expired in both cases.
  running->owned_ = owner;
  routines.push_back(running);
  RoutineHandle handle;
  handle.running_ = running;
  return handle;
}

void RunningRoutine::Begin(const RoutineHandle& handle) {
  if (const auto running = handle.running_.lock()) running->Advance();
}

void RunningRoutine::ResumeAll(bool endOfFrame) {
  // Routines that start during the loop have already run their first part.
  const std::size_t count = routines.size();
  // The copied pointer keeps the routine alive during the call, because a routine that starts
  // another can make the list move its elements.
  for (std::size_t i = 0; i < count; ++i) std::shared_ptr(routines[i])->Ask(endOfFrame);
  // Continue routines that wait for each other in the same step.
  for (bool more = true; std::exchange(more, false);)
    for (std::size_t i = 0; i < routines.size(); ++i) more |= std::shared_ptr(routines[i])->TakeAnswer();
  std::erase_if(routines, [](const auto& running) { return !running->routine_; });
}

void RunningRoutine::StopAll() {
  // The list is emptied first, so routines that start while others are stopped go into a new list
  // and keep running.
  for (const auto& running : std::exchange(routines, {})) running->Stop();
}

void RunningRoutine::Stop() {
  stopped_ = true;
  // A busy routine is still executing or checking its condition, so it must not be destroyed here.
  // Advance finishes it afterwards.
  if (!busy_) Finish();
}

void RunningRoutine::Ask(bool endOfFrame) {
  if (!routine_) return;
  if (owned_ && owner_.expired()) return Stop();
  if (!wait_ || wait_->AtEndOfFrame() != endOfFrame) return;
  busy_ = true;
  bool ready = true;
  try {
    ready = wait_->Ready();
  } catch (...) {
    // `ready` is still true after an exception, so the routine resumes and the error is thrown
    // again at its `co_await`.
    wait_->error = std::current_exception();
  }
  busy_ = false;
  if (ready || stopped_) Advance();
}

bool RunningRoutine::TakeAnswer() {
  if (!routine_ || !wait_ || busy_ || (owned_ && owner_.expired()) || !wait_->AtOnce()) return false;
  Advance();
  return true;
}

void RunningRoutine::Advance() {
  const auto self = shared_from_this();
  busy_ = true;
  wait_ = nullptr;
  while (next_ && !wait_ && !stopped_) std::exchange(next_, nullptr).resume();
  busy_ = false;
  if (!next_ || stopped_) Finish();
}

void RunningRoutine::Finish() {
  if (!routine_) return;
  // Local variables of the routine may use this object while they are destroyed.
  Routine routine = std::move(*routine_);
  routine_.reset();
  wait_ = nullptr;
  if (!routine.handle_.promise().error) return;
  try {
    std::rethrow_exception(routine.handle_.promise().error);
  } catch (...) {
    corvane::Logger::Unhandled(std::string("a routine begun in ") + where_.function_name(),
                               corvane::Logger::LocalAndRemote, where_);
  }
}

// A wait for the next frame that starts in frame 7 is ready in frame 8. One for the end of the
// frame can be ready in the same step.
FrameWait::FrameWait(bool endOfFrame) : endOfFrame(endOfFrame), since(Driver::Current().Frame()) {}
bool FrameWait::Ready() { return endOfFrame || Driver::Current().Frame() > since; }

namespace {
double Now(bool scaled) { return scaled ? Driver::Current().Time() : Driver::Current().UnscaledTime(); }
}  // namespace

TimeWait::TimeWait(double seconds, bool scaled) : end(Now(scaled) + seconds), scaled(scaled) {}
bool TimeWait::Ready() {
  // Thirty steps of 1/30 may add up to slightly less than 1, which would otherwise cost another
  // step.
  constexpr double roundingError = 1e-6;  // tolerance for adding up steps
  return Now(scaled) >= end - roundingError;
}

}  // namespace detail

bool RoutineHandle::Running() const {
  const auto running = running_.lock();
  return running && running->Running();
}

void RoutineHandle::Stop() {
  if (const auto running = running_.lock()) running->Stop();
}

Awaited<detail::ConditionWait> RoutineHandle::Finished() const {
  const auto ended = [handle = *this] { return !handle.Running(); };
  return Until(ended);
}

RoutineHandle Run(Routine routine, const corvane::Tracked* owner, std::source_location where) {
  const RoutineHandle handle = detail::RunningRoutine::Prepare(std::move(routine), owner, where);
  detail::RunningRoutine::Begin(handle);
  return handle;
}

}  // namespace engine
