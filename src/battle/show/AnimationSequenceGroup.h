#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

#include "battle/show/EffectSequence.h"
#include "foundation/QxGukey.h"

namespace corvane {

class JsonObject;
class StageBanner;

// Conditions that start a moment.
struct AnimationSequenceItem_WaitForTime {
  float elapsedTimeMarker = 0;  ///< seconds since the start of the sequence
};
struct AnimationSequenceItem_WaitForEvent {
  std::string eventNameMarker;
  QxGukey uniqueID;
  std::int32_t eventCountThreshold = 0;
  float elapsedTimeMarker = 4;  ///< starts after this time even without the event
};
/// Shows the banner of a stage and waits until it has disappeared.
struct AnimationSequenceItem_StageTransition {
  std::string stageName;
  std::int32_t stageNum = 1;
  std::shared_ptr<StageBanner> banner = {};  ///< set while it is shown
};

/// A moment and its steps.
struct AnimationSequenceItem {
  std::variant<AnimationSequenceItem_WaitForTime, AnimationSequenceItem_WaitForEvent,
               AnimationSequenceItem_StageTransition>
      when;
  std::vector<EffectStep> effects;
  bool begun = false;
};

/// The moments of one unit, or of the whole scene, in a step of the battle. They do not depend on each other.
struct AnimationSequence {
  QxGukey characterUniqueID;
  std::vector<AnimationSequenceItem> items;
  float elapsedTime = 0;

  AnimationSequenceItem& At(float seconds);
  AnimationSequenceItem& When(std::string event, const QxGukey& who, std::int32_t count = 0);
};

/// A step of the battle with its sequences, which run in parallel, and further ones that follow all of them.
class AnimationSequenceGroup {
 public:
  std::vector<AnimationSequence> sequences;
  std::vector<AnimationSequence> completeSequences;
  std::function<void()> scriptCompleteDelegate;
  float desiredPlaybackSpeed = 0;

  AnimationSequence& getOrCreateSequenceForCharacter(const QxGukey& uniqueID);  ///< the zero key is for the whole scene
  bool hasSequences() const { return !sequences.empty(); }
  std::size_t GetItemCount() const;  ///< number of steps in all moments

  /// Starts the steps of a moment. May fire events immediately.
  using Begin = std::function<void(std::span<const EffectStep>)>;
  void tick(float seconds, const Begin& begin);
  void reactToEvent(const std::string& event, const QxGukey& who, const Begin& begin);
  bool complete() const { return sequences.empty() && completeSequences.empty(); }

  /// Appends the recorded format.
  void Record(std::string& out) const;
  /// Throws Error for invalid data.
  static std::shared_ptr<AnimationSequenceGroup> FactoryFromJson(const JsonObject& json);

 private:
  using Due = std::function<bool(const AnimationSequence& sequence, AnimationSequenceItem& item)>;
  void Walk(std::vector<AnimationSequence>& list, const Due& due, const Begin& begin);
  void WalkAll(const Due& due, const Begin& begin, float seconds);

  std::unordered_map<std::string, std::int32_t> eventCounts_;
  std::int32_t depth_ = 0;  // only the outermost loop removes finished items
};

}  // namespace corvane
