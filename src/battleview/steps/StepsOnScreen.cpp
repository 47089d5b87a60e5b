/*
 * Plays the visual steps of a battle frame by frame. Begin offers each step to three factories in
 * turn and keeps the resulting RunningStep only if it is still going after Start. Tick then
 * advances the kept steps until they end. The shared timing of RunningStep is here too: a delay,
 * one Fire, Move with the progress, then Complete.
 */
#include "battleview/steps/StepsOnScreen.h"

#include <vector>

#include "battleview/stage/BaseMissionVisualizer.h"
#include "battleview/steps/RunningStep.h"
#include "foundation/Logger.h"

namespace corvane {

Spawner Find(const BaseMissionVisualizer& screen, const QxGukey& unit) {
  CharacterSpawnController* spawner = screen.GetSpawnControllerForCharacter(unit);
  if (!spawner) Logger::Log("No CharacterSpawnController found for uniqueID: " + unit.ToString());
  return spawner;
}

bool RunningStep::Start() {
  Begin();
  if (ended_) Complete();
  return !ended_;
}

void RunningStep::Begin() {
  if (delay <= 0) Act();
}

void RunningStep::Act() {
  // The exchange makes Fire run once, however often Act is called. If Fire ends the step, Move is
  // skipped.
  if (!std::exchange(fired_, true)) Fire();
  // With delay 0.5 and duration 2, an elapsed time of 1.5 gives 0.5. Acting before the delay
  // clamps to 0, and without a duration the progress is 1, which avoids a division by zero.
  if (!ended_) Move(duration > 0 ? std::clamp((elapsed_ - delay) / duration, 0.0f, 1.0f) : 1);
}

bool RunningStep::Go(float seconds) {
  elapsed_ += seconds;
  if (elapsed_ >= delay) Act();
  if (!ended_ && elapsed_ < delay + duration) return true;
  Complete();
  return false;
}

namespace {

class StepsOnScreen final : public StepPlayer {
 public:
  explicit StepsOnScreen(BaseMissionVisualizer& screen) : screen_(screen) {}

  void Begin(std::span<const EffectStep> steps) override {
    // The try covers one step, so a step that throws does not keep the following ones from
    // starting.
    for (const EffectStep& step : steps) try {
        RunningStepPtr running = MakeDisplayStep(step, screen_);
        if (!running) running = MakeFigureStep(step, screen_);
        if (!running) running = MakeEffectStep(step, screen_);
        if (!running) continue;
        if (running->Start()) running_.push_back(std::move(running));
      } catch (const std::exception& error) {
        std::string json;
        Record(step, json);
        const std::string_view type = std::visit([](const auto& it) { return it.classIdent; }, step);
        Logger::Exception(error, "Exception in VisualScriptController.playEffectsGroup", Logger::LocalAndRemote,
                          {{"effectType", std::string(type)}, {"effJson", json}});
      }
  }

  /// Steps can start other steps.
  void Tick(float seconds) override {
    // The count is taken first, so steps added during the loop wait for the next Tick. Each step
    // is moved out before it runs, because an addition may reallocate the vector.
    for (std::size_t i = 0, count = running_.size(); i < count; ++i) {
      RunningStepPtr step = std::move(running_[i]);
      bool goesOn = false;
      Logger::Guard([&] { goesOn = step->Go(seconds); });
      if (goesOn) running_[i] = std::move(step);
    }
    // Ended steps left null slots. They are removed only now, so the indices stay valid during the
    // loop.
    std::erase(running_, nullptr);
  }

 private:
  BaseMissionVisualizer& screen_;
  std::vector<RunningStepPtr> running_;
};

}  // namespace

std::unique_ptr<StepPlayer> MakeStepsOnScreen(BaseMissionVisualizer& screen) {
  return std::make_unique<StepsOnScreen>(screen);
}

}  // namespace corvane
