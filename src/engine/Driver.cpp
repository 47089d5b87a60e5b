/*
 * Drives the program in fixed steps of game time. Run, RunFor and the public Step all lead to
 * Step(bool), which advances the times, reads input and then goes through the phases in order,
 * with the components and the waiting routines stepped between the callbacks. A global pointer
 * gives other code access to the running driver. Actions from other threads reach the main thread
 * through a locked queue, which the Connection phase empties.
 */
#include "engine/Driver.h"

#include <chrono>
#include <mutex>
#include <thread>

#include "engine/RunningRoutine.h"
#include "engine/drawing/Display.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Sound.h"
#include "engine/ui/Elements.h"
#include "foundation/Clock.h"
#include "foundation/Listeners.h"

namespace engine {
namespace {

using corvane::Clock;
using corvane::TimeSpan;

Driver* current = nullptr;

struct PostedAction {
  std::function<void()> action;
  Driver::Where where;
};
std::mutex postedMutex;
std::vector<PostedAction> posted;

// Takes the whole queue under the lock, so that the actions run without it. An action may
// therefore call Post, which locks the same mutex.
std::vector<PostedAction> TakePosted() {
  const std::lock_guard lock(postedMutex);
  return std::exchange(posted, {});
}

StepHold Hold(corvane::Subscription subscription) {
  return std::make_shared<corvane::Subscription>(std::move(subscription));
}

}  // namespace

struct Driver::State {
  std::uint64_t frame = 0;
  double time = 0;
  double deltaTime = 0;
  double unscaledTime = 0;
  double pause = 0;  // real seconds for which the program stood still before this step
  float timeScale = 1;
  bool quit = false;
  bool focused = true;
  bool stepping = false;
  bool skipping = false;  // true while RunFor advances time without waiting

  // Indexed by the value of Phase, so the size must match the number of phases.
  corvane::Listeners<Phase> phases[6];
  corvane::Listeners<bool> focus;
  corvane::Listeners<Driver> lowMemory;
  std::unique_ptr<Display> display;
  std::unique_ptr<Sound> sound;
  std::unique_ptr<Scene> scene;
  std::unique_ptr<Elements> elements;
};

Driver::Driver(Options options) : state_(std::make_unique<State>()) {
  if (current) throw corvane::ArgumentError("A frame driver is already running");
  Files::SetDataFolder(options.dataFolder);
  state_->display =
      options.offScreen ? Display::OffScreen(options.size) : Display::OpenWindow(options.title, options.size);
  Input::Current() = {};
  // Set before the scene and the elements are created, so that their constructors can use
  // Driver::Current().
  current = this;
  state_->sound = std::make_unique<Sound>(options.offScreen);
  state_->scene = std::make_unique<Scene>();
  state_->elements = std::make_unique<Elements>(*this);
}

// Routines stop first, while the scene and the elements that they may use still exist. Posted
// actions that have not run are dropped. `current` is cleared last, so Driver::Current() still
// works while the scene is destroyed.
Driver::~Driver() {
  detail::RunningRoutine::StopAll();
  state_->scene.reset();
  detail::RunningRoutine::StopAll();  // stops routines that started while the scene was destroyed
  state_->elements.reset();
  TakePosted();
  Preferences::Save();
  current = nullptr;
}

Driver& Driver::Current() {
  if (!current) throw corvane::NullError("No frame driver is running");
  return *current;
}

void Driver::Run() {
  constexpr double longestLag = 0.25;
  constexpr int mostUnpainted = 4;  // at most this many in a row
  double next = Clock::Seconds();
  int unpainted = 0;
  while (!std::exchange(state_->quit, false)) {
    // If painting is slow, skip pictures to keep the game's speed.
    const bool late = Clock::Seconds() > next + StepSeconds && unpainted < mostUnpainted;
    unpainted = late ? unpainted + 1 : 0;
    Step(!late);
    // The schedule moves by a fixed amount, not from the present time, so shorter sleeps make up
    // for a slow step.
    next += StepSeconds;
    const double ahead = next - Clock::Seconds();
    if (ahead > 0) std::this_thread::sleep_for(std::chrono::duration<double>(ahead));
    if (ahead < -longestLag) {
      // The device was asleep, so real time has passed but game time has not.
      state_->pause = -ahead;
      // With `ahead` at -6, unscaled time gains 6 seconds and `next` moves up to the present.
      // Without that move, the loop would rush through 180 steps to catch up.
      state_->unscaledTime += state_->pause;
      next -= ahead;
    }
  }
}

void Driver::Quit() { state_->quit = true; }

void Driver::RunFor(double seconds) {
  // Rounds up to whole steps: 0.5 seconds give 15 steps and 0.51 give 16. The small subtraction
  // keeps a rounding error just above a whole number from adding a step.
  const auto steps = static_cast<std::int64_t>(std::ceil(seconds / StepSeconds - 1e-6));
  state_->skipping = true;
  double next = Clock::Seconds();
  for (std::int64_t i = 0; i < steps; ++i) {
    next = std::max(next + StepSeconds, Clock::Seconds());
    const double ahead = next - Clock::Seconds();
    // Rounded up to whole ticks, so that the clock does not stop just short of `next`.
    if (ahead > 0) Clock::Skip({static_cast<std::int64_t>(std::ceil(ahead * TimeSpan::TicksPerSecond))});
    Step(i + 1 == steps);  // only the last step is shown
  }
  state_->skipping = false;
}

void Driver::Step() { Step(true); }

void Driver::Step(bool paints) {
  State& state = *state_;
  if (state.stepping) throw corvane::Error("Step() was called during a step");
  state.stepping = true;
  ++state.frame;
  state.deltaTime = StepSeconds * state.timeScale;
  state.time += state.deltaTime;
  state.unscaledTime += StepSeconds;

  if (!state.display->PumpEvents(Input::Current())) Quit();
  RunPhase(Phase::Input);
  // Skipped time passes faster than answers can arrive. The phase is therefore repeated within
  // this step, after waits of at most 2 ms, until no answer is left that is worth waiting for.
  RunPhase(Phase::Connection);
  while (state.skipping && OutsideWork::Await(0.002)) RunPhase(Phase::Connection);
  state.scene->StepComponents(false);
  RunPhase(Phase::Update);
  detail::RunningRoutine::ResumeAll(false);
  RunPhase(Phase::Routines);
  state.scene->StepComponents(true);
  RunPhase(Phase::LateUpdate);
  detail::RunningRoutine::ResumeAll(true);
  RunPhase(Phase::EndOfFrame);
  corvane::Logger::Guard(Preferences::SaveInBackground);

  state.scene->StartComponents();
  if (paints) corvane::Logger::Guard([&] { state.elements->Paint(); });
  state.scene->FreeDestroyed();
  // Cleared only here, so that HasSlept() stays the same during the whole step.
  state.pause = 0;
  state.stepping = false;
}

// Posted actions run before the callbacks of the Connection phase. Each is guarded separately,
// with the place of its Post call for the report.
void Driver::RunPhase(Phase phase) {
  if (phase == Phase::Connection)
    for (const auto& [action, where] : TakePosted())
      corvane::Logger::Guard(action, corvane::Logger::LocalAndRemote, where);
  state_->phases[static_cast<int>(phase)].Call(phase);
}

StepHold Driver::OnStep(Phase phase, std::function<void()> callback, Where where) {
  const auto call = [callback = std::move(callback)](const Phase&) { callback(); };
  return Hold(state_->phases[static_cast<int>(phase)].Add(call, where));
}

// Needs no running driver, because the queue is global. Actions posted earlier wait for the first
// Connection phase.
void Driver::Post(std::function<void()> action, Where where) {
  const std::lock_guard lock(postedMutex);
  posted.push_back({std::move(action), where});
}

std::uint64_t Driver::Frame() const { return state_->frame; }
double Driver::Time() const { return state_->time; }
double Driver::DeltaTime() const { return state_->deltaTime; }
double Driver::UnscaledTime() const { return state_->unscaledTime; }
double Driver::UnscaledDeltaTime() const { return StepSeconds; }
bool Driver::HasSlept() const { return state_->pause > 5; }
float Driver::TimeScale() const { return state_->timeScale; }
// A negative scale becomes 0, so game time can stand still but not run backwards.
void Driver::SetTimeScale(float scale) { state_->timeScale = std::max(scale, 0.0f); }
Scene& Driver::GetScene() { return *state_->scene; }
Display& Driver::GetDisplay() { return *state_->display; }

StepHold Driver::OnFocus(std::function<void(bool focused)> callback, Where where) {
  return Hold(state_->focus.Add(std::move(callback), where));
}
StepHold Driver::OnLowMemory(std::function<void()> callback, Where where) {
  const auto call = [callback = std::move(callback)](const Driver&) { callback(); };
  return Hold(state_->lowMemory.Add(call, where));
}
// Calls back only on a change. The state starts as focused, so a first SetFocused(true) calls
// nobody.
void Driver::SetFocused(bool focused) {
  if (std::exchange(state_->focused, focused) != focused) state_->focus.Call(focused);
}
void Driver::ReportLowMemory() { state_->lowMemory.Call(*this); }

}  // namespace engine
