/*
 * Switches a component on and off and ties routines to it. SetEnabled passes a real change on to
 * the current Scene, and Run accepts routines only while the object is active in the tree. The
 * component keeps their handles so that StopRoutines can end them together.
 */
#include "engine/scene/Component.h"

#include "engine/RunningRoutine.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Layout.h"
#include "foundation/Logger.h"

namespace engine {

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  if (!object_) return;  // called from a constructor
  if (AsElement()) Layout::MarkChanged(*object_);
  if (enabled)
    Scene::Current().Enable(*this);
  else
    Scene::Current().Disable(*this);
}

bool Component::ActiveAndEnabled() const { return enabled_ && !removed_ && object_->ActiveInTree(); }

RoutineHandle Component::Run(Routine routine, std::source_location where) {
  if (removed_ || !object_->ActiveInTree()) {
    corvane::Logger::Warning("Cannot start a routine on an inactive object: " + object_->Path());
    return {};
  }
  // Drops the handles of finished routines, which would otherwise pile up with each call.
  std::erase_if(routines_, [](const RoutineHandle& handle) { return !handle.Running(); });
  // Registered before its first part runs, because that may stop all routines.
  const RoutineHandle handle = detail::RunningRoutine::Prepare(std::move(routine), this, where);
  routines_.push_back(handle);
  detail::RunningRoutine::Begin(handle);
  return handle;
}

void Component::StopRoutines() {
  // The list is emptied first, so code that runs during Stop can start or stop routines without
  // disturbing this loop.
  for (RoutineHandle& handle : std::exchange(routines_, {})) handle.Stop();
}

}  // namespace engine
