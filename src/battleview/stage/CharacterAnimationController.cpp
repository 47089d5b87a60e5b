#include "battleview/stage/CharacterAnimationController.h"

#include "battle/show/AnimationSequenceController.h"
#include "battle/units/BattleEntity.h"
#include "engine/Driver.h"
#include "engine/space/Puppet.h"
#include "foundation/EventManager.h"
#include "ui/controls/SafeSetActive.h"

namespace corvane {
namespace {

struct Look {
  std::string_view name;
  engine::Color tint;
};
constexpr Look looks[] = {{"frozen", {140, 190, 255, 255}},  {"stone", {150, 150, 150, 255}},
                          {"burning", {255, 170, 120, 255}}, {"poisoned", {170, 230, 140, 255}},
                          {"shadow", {120, 90, 160, 255}},   {"stealth", {255, 255, 255, 110}}};

}  // namespace

void CharacterAnimationController::setup(std::shared_ptr<BattleEntity> character) {
  character_ = std::move(character);
  puppet_ = Object().GetInChildren<engine::Puppet>();
  spot_ = &Object().GetOrAdd<engine::Spot>();
  if (!puppet_) return;
  puppet_->OnEvent.Add([this](const std::string& event) {
    if (event == "animComplete") puppet_->SetSpeed(1);
    if (character_) EventManager::Fire(AnimationEventFired(character_->uniqueID, event));
  });
}

void CharacterAnimationController::setCircles(engine::SceneObject* selection, engine::SceneObject* target) {
  selectionCircle_ = selection;
  targetCircle_ = target;
}

void CharacterAnimationController::highlight(bool shown) { SafeSetActive(selectionCircle_, shown); }
void CharacterAnimationController::setTargetted(bool shown) { SafeSetActive(targetCircle_, shown); }

void CharacterAnimationController::playAnimation(std::string_view name, float speed) {
  AnimationSequenceController::Trace({"PlayAnim ", name, " on ", character_ ? character_->XmlName() : ""});
  if (puppet_) puppet_->Play(name, speed);
}

bool CharacterAnimationController::IsPlayingAnimation(std::string_view name) const {
  return puppet_ && puppet_->IsPlaying(name);
}

void CharacterAnimationController::setStunned(bool isStunned) {
  if (puppet_) puppet_->SetBool("stunned", isStunned);
}

void CharacterAnimationController::setKilled(bool isKilled) {
  if (!isKilled) setStunned(false);
  Object().SetActive(!isKilled);
}

void CharacterAnimationController::changeMaterial(std::string_view name) {
  for (const Look& look : looks)
    if (name.find(look.name) != name.npos) spot_->tint = look.tint;
}

void CharacterAnimationController::SetFade(float alpha) { spot_->alpha = alpha; }

void CharacterAnimationController::revertMaterial() { spot_->tint = {}; }

void CharacterAnimationController::doRun(float distance, float seconds, float initialOffset) {
  if (Object().ActiveInTree()) Run(runCycle(distance, seconds, initialOffset));  // dead units stay in their place
}

engine::Routine CharacterAnimationController::runCycle(float distance, float seconds, float initialOffset) {
  spot_->position.x += initialOffset;
  const float base = spot_->position.x;
  const double start = engine::Driver::Current().Time();
  playAnimation("run", 1);
  for (float passed = 0; passed < seconds; passed = static_cast<float>(engine::Driver::Current().Time() - start)) {
    spot_->position.x = base + distance * passed / seconds;
    co_await engine::EndOfFrame();
  }
  spot_->position.x = base + distance;
  playAnimation("idle", 1);
}

}  // namespace corvane
