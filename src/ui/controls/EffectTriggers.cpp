/*
 * Plays one effect at a time: the children of the effects object are all hidden, then the named
 * one is activated and its tweens restart.
 */
#include "ui/controls/EffectTriggers.h"

#include "engine/ui/Tween.h"

namespace corvane {

void PlayEffect(const engine::Ref<engine::SceneObject>& effects, std::string_view name) {
  StopEffects(effects);
  engine::SceneObject* effect = effects ? effects->Find(name) : nullptr;
  // With an unknown name, the previous effect is hidden by now and nothing replaces it.
  if (!effect) return;
  effect->SetActive(true);
  effect->ForEachInChildren<engine::TweenAnimation>([](engine::TweenAnimation& part) { part.GetTween().Restart(); });
}

void StopEffects(const engine::Ref<engine::SceneObject>& effects) {
  if (!effects) return;
  for (engine::SceneObject* effect : effects->Children()) effect->SetActive(false);
}

}  // namespace corvane
