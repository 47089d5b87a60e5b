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

/// A hero large on the screen, as it looks in battle: it celebrates when it appears, fidgets when it is tapped and
/// turns with the finger.
///
///   bind("heroViewer", viewer_);    viewer_->SetHero(hero);
class HeroViewer : public engine::Component, public engine::ClickListener, public engine::DragListener {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnDisabled() override;
  void OnDestroyed() override { ForgetBundles(true); }

  /// In place of the one shown; null leaves nobody. A hidden viewer stays empty. Only the last hero asked for appears,
  /// and only its callback is called. Who goes through several heroes keeps their bundles.
  void SetHero(std::shared_ptr<BattleEntity> hero, bool unloadBundle = true,
               std::function<void()> onCharacterVisible = nullptr);
  /// Until its celebration has begun, so that heroes can appear one after another.
  bool IsLoadingHero() const { return isLoadingHero_; }
  /// Null while it is loading.
  const std::shared_ptr<Character>& LoadedHero() const { return loadedHero_; }

  /// With the effects that the hero's definition ties to it.
  void PlayAnimation(std::string_view name);
  void PlayCelebrate() { PlayAnimation("celebrate"); }
  void setPlayOnCelebrate(bool play) { playCelebrateOnLoad_ = play; }
  bool DisablePlayEffectOnLoad = false;

  engine::Callbacks<> onHeroViewClicked;
  void OnPointerClick(const engine::PointerEvent&) override;
  /// Sideways: what lies around may scroll up and down.
  bool TakesDrag(engine::Vec2 way) const override { return std::abs(way.x) > std::abs(way.y); }
  void OnDrag(const engine::PointerEvent& event) override;

 private:
  using VFXPtr = std::shared_ptr<const VFXDataBlock>;

  void CleanUp(bool unloadBundle);
  /// Without those in use, unless it is to be all.
  void ForgetBundles(bool all);
  void UseOnce(const std::string& bundle);
  void Place(const Character& hero);
  /// Made once for each figure, and hidden until it is shown. Null when it cannot be had.
  engine::RoutineOf<engine::Ref<engine::SceneObject>> ObjectOf(VFXPtr effect);
  /// Such as the light of a torch.
  engine::Routine AddPersistentEffects(std::shared_ptr<const CharacterXML> looks);
  engine::Routine FireAnimationVFX(VFXPtr effect);
  engine::Routine LoadAsync(std::shared_ptr<Character> hero, std::function<void()> onVisible);

  engine::Ref<engine::SpaceView> space_;
  engine::Ref<engine::SceneObject> waitingSpinner_;
  engine::Ref<engine::SceneObject> playEffectOnLoad_;
  bool playCelebrateOnLoad_ = true;
  bool useHeroEventScale_ = false;
  float yaw_ = 0;  // 180: to the left

  bool isLoadingHero_ = false;
  std::shared_ptr<Character> loadedHero_;
  std::shared_ptr<const engine::Template> look_;
  engine::Ref<engine::Spot> figure_;
  std::map<VFXPtr, engine::Ref<engine::SceneObject>> effects_;  // that the figure has
  std::map<std::string, bool> bundles_;  // that are kept for this viewer, and whether the hero shown needs them
  engine::StepHold lowMemory_;
  engine::RoutineHandle loading_;
};

}  // namespace corvane
