#pragma once

#include <functional>
#include <string>

#include "engine/Binding.h"
#include "foundation/TimeTools.h"

namespace engine {
class Text;
}

namespace corvane {

/// Counts down to a time of the game server, even while it is hidden. The texts are keys with the remaining time as
/// {0}. Code adds it when needed:
///   object.GetOrAdd<UpdatingTimerText>().Init(label, end, "closes_in");
class UpdatingTimerText : public engine::Component {
 public:
  using Format = std::string (*)(TimeSpan left);
  /// Hides the label at the end.
  void Init(const engine::Ref<engine::Text>& mesh, DateTime end, std::string locKey,
            std::function<void()> onDoneCallback = {}, float ticksPerSecond = 2,
            Format format = TimeTools::GetPrettyStringForTime);

  using CustomTimerTextUpdateDelegate = std::function<int(TimeSpan left)>;
  struct Custom {
    std::string locKey;
    std::string locKeyAtZero;
    std::function<void()> onDoneCallback = {};
    float ticksPerSecond = 2;
    CustomTimerTextUpdateDelegate del = {};  ///< returns the displayed value; by default whole seconds
    bool prettyStringify = false;            ///< "1h5m" instead of the number
  };
  /// Ends when the value falls below 1, and then keeps the final text.
  void SetCustom(const engine::Ref<engine::Text>& mesh, DateTime end, Custom custom);

  void StopCountdown() { countdown_.Stop(); }

 private:
  /// Shows the remaining time. Returns true at the end.
  using Show = std::function<bool(TimeSpan left)>;
  void Start(const engine::Ref<engine::Text>& mesh, DateTime end, float ticksPerSecond, Show show,
             std::function<void()> onDone);
  engine::RoutineHandle countdown_;
};

}  // namespace corvane
