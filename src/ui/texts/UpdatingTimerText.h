#pragma once

#include <functional>
#include <string>

#include "engine/Binding.h"
#include "foundation/DateTime.h"

namespace engine {
class Text;
}

namespace corvane {

/// Counts down to a moment of the game server's time, also while it is hidden. The texts are keys whose {0} is the time
/// left. Added to an object when first needed: `object.GetOrAdd<UpdatingTimerText>().Init(label, end, "closes_in");`
class UpdatingTimerText : public engine::Component {
 public:
  /// When the time has come the label is hidden.
  void Init(const engine::Ref<engine::Text>& mesh, DateTime end, std::string locKey,
            std::function<void()> onDoneCallback = {}, float ticksPerSecond = 2);

  using CustomTimerTextUpdateDelegate = std::function<int(TimeSpan left)>;
  struct Custom {
    std::string locKey;
    std::string locKeyAtZero;
    std::function<void()> onDoneCallback = {};
    float ticksPerSecond = 2;
    CustomTimerTextUpdateDelegate del = {};  ///< what is counted; whole seconds when absent
    bool prettyStringify = false;            ///< "1h5m" and not the number
  };
  /// It is over when what is counted falls below 1; then the other text stays.
  void SetCustom(const engine::Ref<engine::Text>& mesh, DateTime end, Custom custom);

  void StopCountdown() { countdown_.Stop(); }

 private:
  /// Shows what is left, and tells whether it is over.
  using Show = std::function<bool(TimeSpan left)>;
  void Start(const engine::Ref<engine::Text>& mesh, DateTime end, float ticksPerSecond, Show show,
             std::function<void()> onDone);
  engine::RoutineHandle countdown_;
};

}  // namespace corvane
