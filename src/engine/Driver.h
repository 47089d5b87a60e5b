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

/// The order of one step. Components are stepped in Update and LateUpdate.
enum class Phase : std::uint8_t {
  Input,       ///< pointers and keys reach the screen
  Connection,  ///< what came from servers and workers is handed out
  Update,
  Routines,
  LateUpdate,
  EndOfFrame,  ///< layout is done, the destroyed are freed, the picture is drawn
};

/// Keeps a callback in the driver for as long as it lives.
using StepHold = std::shared_ptr<void>;

/// Runs the program: 30 steps a second in a fixed order. There is one at a time; making it starts the platform layer.
class Driver {
 public:
  struct Options {
    bool offScreen = false;
    Vec2 size{1280, 720};  ///< in pixels
    std::string title = "Corvane";
    std::string dataFolder = {};  ///< where preferences and files live; a fresh temporary one when empty
  };
  explicit Driver(Options options);
  ~Driver();

  static Driver& Current();

  /// Until the window is closed or Quit is called.
  void Run();
  void Quit();

  /// For tests and the tour: lets that much time pass without waiting for it, step by step. While an answer from
  /// outside is awaited it really waits, but no more than half a second for each.
  void RunFor(double seconds);
  void Step();

  using Where = std::source_location;  ///< whose callback it is: its errors are reported from there

  /// Called once a step in that phase. An error is logged and the next one still runs.
  [[nodiscard]] StepHold OnStep(Phase phase, std::function<void()> callback, Where where = Where::current());
  /// Runs the action on the main thread in the next Connection phase. Any thread.
  static void Post(std::function<void()> action, Where where = Where::current());

  // --- time ---
  static constexpr double StepSeconds = 1.0 / 30;
  std::uint64_t Frame() const;
  double Time() const;       ///< game time: scaled, as of this step
  double DeltaTime() const;  ///< of this step, scaled
  double UnscaledTime() const;
  double UnscaledDeltaTime() const;
  float TimeScale() const;
  void SetTimeScale(float scale);

  Scene& GetScene();
  Display& GetDisplay();

  /// Whether the player looks at the program. Fired on every change.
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
