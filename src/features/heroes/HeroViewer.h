#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/Binding.h"
#include "engine/Driver.h"
#include "engine/ui/Pointer.h"

namespace engine {
class Puppet;
class SpaceView;
class Spot;
class Template;
}  // namespace engine

namespace corvane {

class BattleEntity;
class Character;
struct CharacterXML;
struct VFXDataBlock;

/// Shows a large figure of a hero, as in battles. The hero celebrates when it appears, reacts to taps and turns with
/// the finger.
///
///   bind("heroViewer", viewer_);    viewer_->SetHero(hero);
class HeroViewer : public engine::Component, public engine::ClickListener, public engine::DragListener {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnDisabled() override;
  void OnDestroyed() override { ForgetBundles(true); }

  /// Replaces the hero; null shows nobody. While the viewer is hidden, only the previous hero is removed. If several
  /// heroes are requested, only the last one appears and only its callback is called. Without a connection, the
  /// callback comes first and the hero later. Pass false for `unloadBundle` to keep the bundles of previous heroes, for
  /// example when browsing.
  void SetHero(std::shared_ptr<BattleEntity> hero, bool unloadBundle = true,
               std::function<void()> onCharacterVisible = nullptr);
  /// True until the celebration has begun, so that heroes can appear one after another.
  bool IsLoadingHero() const { return isLoadingHero_; }
  /// Null while loading.
  const std::shared_ptr<Character>& LoadedHero() const { return loadedHero_; }

  /// Also plays the effects that the hero's definition adds to this animation.
  void PlayAnimation(std::string_view name);
  void PlayCelebrate() { PlayAnimation("celebrate"); }
  void setPlayOnCelebrate(bool play) { playCelebrateOnLoad_ = play; }
  bool DisablePlayEffectOnLoad = false;

  engine::Callbacks<> onHeroViewClicked;
  void OnPointerClick(const engine::PointerEvent&) override;
  /// Takes only horizontal drags, so that lists around the viewer can still scroll.
  bool TakesDrag(engine::Vec2 way) const override { return std::abs(way.x) > std::abs(way.y); }
  void OnDrag(const engine::PointerEvent& event) override;

 private:
  using VFXPtr = std::shared_ptr<const VFXDataBlock>;

  void CleanUp(bool unloadBundle);
  /// Unloads the bundles that the current hero does not need, or all.
  void ForgetBundles(bool all);
  void UseOnce(const std::string& bundle);
  void Place(const Character& hero);
  /// Creates the hidden object of an effect, once for each figure. Returns null after an error.
  engine::RoutineOf<engine::Ref<engine::SceneObject>> ObjectOf(VFXPtr effect);
  /// Adds lasting effects, such as the light of a torch.
  engine::Routine AddPersistentEffects(std::shared_ptr<const CharacterXML> looks);
  engine::Routine FireAnimationVFX(VFXPtr effect);
  engine::Routine LoadAsync(std::shared_ptr<Character> hero, std::function<void()> onVisible);

  engine::Ref<engine::SpaceView> space_;
  engine::Ref<engine::SceneObject> waitingSpinner_;
  engine::Ref<engine::SceneObject> playEffectOnLoad_;
  bool playCelebrateOnLoad_ = true;
  bool useHeroEventScale_ = false;
  float yaw_ = 0;  // in degrees; 180 faces left

  bool isLoadingHero_ = false;
  std::shared_ptr<Character> loadedHero_;
  std::shared_ptr<const engine::Template> look_;
  engine::Ref<engine::Spot> figure_;
  std::map<VFXPtr, engine::Ref<engine::SceneObject>> effects_;  // effects of the figure
  std::map<std::string, bool> bundles_;  // bundles that this viewer keeps; true if the current hero needs them
  engine::StepHold lowMemory_;
  engine::RoutineHandle loading_;
};

}  // namespace corvane
