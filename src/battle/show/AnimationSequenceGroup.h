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

// When a moment comes.
struct AnimationSequenceItem_WaitForTime {
  float elapsedTimeMarker = 0;  ///< seconds since the sequence began
};
struct AnimationSequenceItem_WaitForEvent {
  std::string eventNameMarker;
  QxGukey uniqueID;
  std::int32_t eventCountThreshold = 0;
  float elapsedTimeMarker = 4;  ///< it comes then at the latest
};
/// Shows the banner of a stage, and waits until that has gone.
struct AnimationSequenceItem_StageTransition {
  std::string stageName;
  std::int32_t stageNum = 1;
  std::shared_ptr<StageBanner> banner = {};  ///< once it shows
};

/// A moment with the steps that begin in it.
struct AnimationSequenceItem {
  std::variant<AnimationSequenceItem_WaitForTime, AnimationSequenceItem_WaitForEvent,
               AnimationSequenceItem_StageTransition>
      when;
  std::vector<EffectStep> effects;
  bool begun = false;
};

/// What is shown of one unit, or of nobody, in a step of a battle. Its items are independent of each other.
struct AnimationSequence {
  QxGukey characterUniqueID;
  std::vector<AnimationSequenceItem> items;
  float elapsedTime = 0;

  AnimationSequenceItem& At(float seconds);
  AnimationSequenceItem& When(std::string event, const QxGukey& who, std::int32_t count = 0);
};

/// One step of a battle as it is shown: sequences side by side, and those that follow when all of them have ended.
class AnimationSequenceGroup {
 public:
  std::vector<AnimationSequence> sequences;
  std::vector<AnimationSequence> completeSequences;
  std::function<void()> scriptCompleteDelegate;
  float desiredPlaybackSpeed = 0;

  AnimationSequence& getOrCreateSequenceForCharacter(const QxGukey& uniqueID);  ///< the zero key: of nobody
  bool hasSequences() const { return !sequences.empty(); }
  std::size_t GetItemCount() const;  ///< steps in all items

  /// What begins a moment's steps may bring events back at once.
  using Begin = std::function<void(std::span<const EffectStep>)>;
  void tick(float seconds, const Begin& begin);
  void reactToEvent(const std::string& event, const QxGukey& who, const Begin& begin);
  bool complete() const { return sequences.empty() && completeSequences.empty(); }

  /// Adds the recorded form.
  void Record(std::string& out) const;
  /// Throws Error for what is missing or malformed.
  static std::shared_ptr<AnimationSequenceGroup> FactoryFromJson(const JsonObject& json);

 private:
  using Due = std::function<bool(const AnimationSequence& sequence, AnimationSequenceItem& item)>;
  void Walk(std::vector<AnimationSequence>& list, const Due& due, const Begin& begin);
  void WalkAll(const Due& due, const Begin& begin, float seconds);

  std::unordered_map<std::string, std::int32_t> eventCounts_;
  std::int32_t depth_ = 0;  // of walks: only the outermost takes away what has ended
};

}  // namespace corvane
