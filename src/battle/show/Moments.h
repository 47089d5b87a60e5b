#pragma once

#include <memory>
#include <vector>

#include "battle/show/AnimationSequenceGroup.h"
#include "battle/show/Show.h"

namespace corvane {

/// Takes down what rules tell of a step of a battle: its moments, with the steps that show them. What changes later is
/// kept as it is now.
class Moments final : public ShowGroup {
 public:
  /// `lastNumber` counts what was told of anybody's health, so that an older state never replaces a newer one.
  explicit Moments(std::int32_t& lastNumber, float playbackSpeed);
  ~Moments() override;

  Show& At(const BattleEntity* unit, float seconds) override;
  Show& When(std::string_view event, const BattleEntity& unit, int count) override;
  Show& AtTheEnd(float seconds) override;
  void OnShown(std::function<void()> callback) override { onShown_ = std::move(callback); }
  void PlayAtNormalSpeed() override;

  /// Everything, in the form that is played. Nothing is left here.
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
