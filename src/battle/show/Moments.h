#pragma once

#include <memory>
#include <vector>

#include "battle/show/AnimationSequenceGroup.h"
#include "battle/show/Show.h"

namespace corvane {

/// Collects the moments and steps of a battle step. It stores current values, because units change later.
class Moments final : public ShowGroup {
 public:
  /// `lastNumber` numbers the updates of health, so that outdated ones can be ignored.
  explicit Moments(std::int32_t& lastNumber, float playbackSpeed);
  ~Moments() override;

  Show& At(const BattleEntity* unit, float seconds) override;
  Show& When(std::string_view event, const BattleEntity& unit, int count) override;
  Show& AtTheEnd(float seconds) override;
  void OnShown(std::function<void()> callback) override { onShown_ = std::move(callback); }
  void PlayAtNormalSpeed() override;

  /// Returns everything in the format for playback and leaves this object empty.
  std::shared_ptr<AnimationSequenceGroup> Take();

 private:
  class Moment;
  struct Sequence {
    QxGukey uniqueID;
    std::vector<std::unique_ptr<Moment>> moments;
  };
  Sequence& Of(const QxGukey& uniqueID);
  static std::vector<AnimationSequence> Take(std::vector<Sequence>& sequences);

  std::int32_t& lastNumber_;
  float playbackSpeed_;
  std::vector<Sequence> sequences_;
  std::vector<Sequence> end_;
  std::function<void()> onShown_;
};

}  // namespace corvane
