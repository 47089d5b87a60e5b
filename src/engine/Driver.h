#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <source_location>
#include <string>

#include "engine/Geometry.h"

namespace engine {

class Display;
class Scene;

/// The phases of a step, in order. Components are stepped in Update and LateUpdate.
enum class Phase : std::uint8_t {
  Input,       ///< passes pointers and keys to the screen
  Connection,  ///< passes on messages from servers and results of workers
  Update,
  Routines,
  LateUpdate,
  EndOfFrame,  ///< finishes the layout, frees destroyed objects and draws the picture
};

/// Keeps a callback registered until it is destroyed.
using StepHold = std::shared_ptr<void>;

/// Runs the program in 30 steps a second. Only one can exist at a time. Its constructor starts the platform layer.
class Driver {
 public:
  struct Options {
    bool offScreen = false;
    Vec2 size{1280, 720};  ///< in pixels
    std::string title = "Corvane";
    std::string dataFolder = {};  ///< folder of preferences and files; empty creates a temporary one
  };
  explicit Driver(Options options);
  ~Driver();

  static Driver& Current();

  /// Runs until the window is closed or Quit is called.
  void Run();
  void Quit();

  /// For tests and the tour: runs the steps of this time without waiting. While an answer from outside is pending, it
  /// waits for it, but at most half a second for each.
  void RunFor(double seconds);
  void Step();

  using Where = std::source_location;  ///< errors of a callback are reported with this place

  /// Calls back once per step in this phase. Errors are logged, and the next callback still runs.
  [[nodiscard]] StepHold OnStep(Phase phase, std::function<void()> callback, Where where = Where::current());
  /// Runs the action on the main thread in the next Connection phase. Any thread.
  static void Post(std::function<void()> action, Where where = Where::current());

  // --- time ---
  static constexpr double StepSeconds = 1.0 / 30;
  std::uint64_t Frame() const;
  double Time() const;       ///< game time at this step, affected by the time scale
  double DeltaTime() const;  ///< duration of this step, affected by the time scale
  double UnscaledTime() const;
  double UnscaledDeltaTime() const;
  /// True in the first step after the program stood still for more than five seconds, as in a phone's background.
  bool HasSlept() const;
  float TimeScale() const;
  void SetTimeScale(float scale);

  Scene& GetScene();
  Display& GetDisplay();

  /// Calls back whenever the player switches to the program or away from it.
  [[nodiscard]] StepHold OnFocus(std::function<void(bool focused)> callback, Where where = Where::current());
  [[nodiscard]] StepHold OnLowMemory(std::function<void()> callback, Where where = Where::current());
  void SetFocused(bool focused);
  void ReportLowMemory();

 private:
  void Step(bool paints);
  void RunPhase(Phase phase);

  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace engine
