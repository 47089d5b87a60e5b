/*
 * Loads the template of a hero's figure, builds it in the space view and plays animations with
 * their effects. SetHero first removes the previous figure through CleanUp, then starts LoadAsync,
 * which waits for the template, calls Place, adds the persistent effects and sets loadedHero_.
 * From then on PlayAnimation responds. Effect objects are cached in effects_ for the current
 * figure, while bundles_ records which asset bundles are held and whether the current hero needs
 * them.
 */
#include "features/heroes/HeroViewer.h"

#include "assets/AssetBundleManager.h"
#include "assets/Assets.h"
#include "battle/units/Character.h"
#include "battle/units/CharacterXML.h"
#include "engine/Templates.h"
#include "engine/space/Puppet.h"
#include "engine/space/SpaceView.h"
#include "engine/templates/Template.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"

namespace corvane {
namespace {

constexpr float tallest = 2.5f;  // tallest figure that fits into the view
constexpr float usualEffectSeconds = 2;

/// False for projectiles and beams, which need a target.
bool IsPlain(const VFXDataBlock& effect) { return typeid(effect) == typeid(VFXDataBlock); }

}  // namespace

using engine::Need;
using LookPtr = std::shared_ptr<const engine::Template>;

void HeroViewer::Bind(engine::Binding& bind) {
  bind("space", space_);
  bind("waitingSpinner", waitingSpinner_, Need::Optional);
  bind("playEffectOnLoad", playEffectOnLoad_, Need::Optional);
  bind.Value("playCelebrateOnLoad", playCelebrateOnLoad_, true);
  bind.Value("useHeroEventScale", useHeroEventScale_);
  bind.Value("yaw", yaw_);
}

void HeroViewer::OnCreated() {
  CleanUp(false);
  lowMemory_ = engine::Driver::Current().OnLowMemory([this] { ForgetBundles(false); });
}

void HeroViewer::OnDisabled() {
  isLoadingHero_ = false;  // disabling stops the loading, so nobody must wait for it
  SafeSetActive(waitingSpinner_, false);
}

void HeroViewer::CleanUp(bool unloadBundle) {
  // Stopped before anything is removed, so that the loading of the previous hero cannot go on and
  // place its figure later.
  loading_.Stop();
  isLoadingHero_ = false;
  loadedHero_ = nullptr;
  if (figure_) figure_->Object().Destroy();
  // These objects were built on locators of the old figure, so the next figure must build its own.
  effects_.clear();
  // From here no bundle counts as needed. If they are not unloaded now, the low-memory callback
  // may still drop them.
  for (auto& [bundle, isInUse] : bundles_) isInUse = false;
  if (unloadBundle) ForgetBundles(true);
  SafeSetActive(waitingSpinner_, false);
  SafeSetActive(playEffectOnLoad_, false);
}

void HeroViewer::ForgetBundles(bool all) {
  auto* manager = Services::Find<AssetBundleManager>();
  // A full clean-up ignores the flag. Without a manager the entries are dropped all the same.
  std::erase_if(bundles_, [&](const auto& entry) {
    const auto& [bundle, isInUse] = entry;
    if (isInUse && !all) return false;
    if (manager) manager->UnloadAssetBundle(bundle);
    return true;
  });
}

void HeroViewer::SetHero(std::shared_ptr<BattleEntity> hero, bool unloadBundle,
                         std::function<void()> onCharacterVisible) {
  CleanUp(unloadBundle);
  if (!hero || !ActiveAndEnabled()) return;
  isLoadingHero_ = true;
  // The cast is unchecked, so callers must pass an entity that really is a Character.
  loading_ = Run(LoadAsync(std::static_pointer_cast<Character>(std::move(hero)), std::move(onCharacterVisible)));
}

// Takes its parameters by value, because the routine continues after SetHero has returned.
engine::Routine HeroViewer::LoadAsync(std::shared_ptr<Character> hero, std::function<void()> onVisible) {
  SafeSetActive(waitingSpinner_, true);
  const std::string bundle(hero->BundleParent());
  Loaded<LookPtr> look = co_await Assets::Load<LookPtr>(bundle, hero->Bundle()).Arrived();
  SafeSetActive(waitingSpinner_, false);
  // Repeats until the template arrives. The exchange leaves the callback null, so it is called
  // once, however many attempts follow, and is skipped after the figure appears.
  while (!look) {
    isLoadingHero_ = false;
    if (const auto showTexts = std::exchange(onVisible, nullptr)) showTexts();
    co_await engine::RealSeconds(10);  // the network may come back
    look = co_await Assets::Load<LookPtr>(bundle, hero->Bundle()).Arrived();
  }
  UseOnce(bundle);
  look_ = look.asset;
  Place(*hero);
  co_await engine::NextFrame();  // another hero may be requested in the same frame
  co_await AddPersistentEffects(hero->xml);
  // PlayAnimation does nothing while this is null, so it must be set before PlayCelebrate. Until
  // then taps cause no animation either.
  loadedHero_ = hero;
  SafeSetActive(playEffectOnLoad_, !DisablePlayEffectOnLoad);
  if (onVisible) onVisible();
  if (playCelebrateOnLoad_) {
    PlayCelebrate();
    co_await engine::Seconds(GameData::Current().gameDefs.GetOr("tutorialPostSummonDelay", 0.25));
  }
  co_await engine::NextFrame();
  isLoadingHero_ = false;
}

/// Keeps a single reference to the bundle, even if several of its heroes were shown.
void HeroViewer::UseOnce(const std::string& bundle) {
  // A new entry keeps the reference from the load just finished. For a known bundle the entry is
  // only marked as needed and the extra reference is given back: after two heroes from one bundle,
  // two loads and one unload leave one reference.
  if (bundles_.insert_or_assign(bundle, true).second) return;
  if (auto* manager = Services::Find<AssetBundleManager>()) manager->UnloadAssetBundle(bundle);
}

engine::RoutineOf<engine::Ref<engine::SceneObject>> HeroViewer::ObjectOf(VFXPtr effect) {
  // The lookup adds a null entry for an unknown effect. A failed attempt leaves it null, so the
  // next call tries again.
  if (const auto& known = effects_[effect]) co_return known;
  // The second piece names the bundle and the last one the asset: `vfx\torch\flame` gives "torch"
  // and "flame". With just two pieces, both names are the same.
  const auto path = Split(effect->name, '\\');
  if (path.size() < 2) {
    Logger::Warning("Unable to resolve asset bundle and asset name from vfx path: ", Logger::LocalAndRemote,
                    {{"vfxPath", effect->name}});
    co_return nullptr;
  }
  const std::string bundle(path[1]), asset(path.back());
  const Loaded<LookPtr> look = co_await Assets::Load<LookPtr>(bundle, asset).Arrived();
  // Looked up after the wait, since the figure may have changed or gone in the meantime.
  auto* puppet = figure_ ? figure_->Object().Get<engine::Puppet>() : nullptr;
  if (!look || !puppet) co_return nullptr;
  UseOnce(bundle);
  engine::SceneObject& place = puppet->LocatorObject(convertToString(effect->spawnLocator, locatorMembers));
  engine::SceneObject& made = engine::Templates::Build(*look.asset, &place);
  made.GetOrAdd<engine::Spot>().position = effect->spawnOffset;
  effects_[effect] = &made;
  co_return &made;
}

engine::Routine HeroViewer::AddPersistentEffects(std::shared_ptr<const CharacterXML> looks) {
  if (!looks) co_return;
  for (const auto& block : looks->PersistentVFX)
    if (const auto effect = std::dynamic_pointer_cast<const VFXDataBlock>(block))
      if (const auto shown = co_await ObjectOf(effect)) shown->SetActive(true);
}

// Fetches the object before the delay, so that it is ready when the delay ends. The reference is
// tested again after each wait, because the object may have been destroyed with its figure.
engine::Routine HeroViewer::FireAnimationVFX(VFXPtr effect) {
  const auto shown = co_await ObjectOf(effect);
  if (effect->delay > 0) co_await engine::Seconds(effect->delay);
  if (!shown) co_return;
  shown->SetActive(true);
  co_await engine::Seconds(effect->duration > 0 ? effect->duration : usualEffectSeconds);
  if (shown) shown->SetActive(false);
}

void HeroViewer::Place(const Character& hero) {
  engine::SceneObject& figure = engine::Templates::Build(*look_, &space_->Object());
  figure_ = &figure.GetOrAdd<engine::Spot>();
  const auto* puppet = figure.Get<engine::Puppet>();
  const float height = puppet && puppet->Rig() ? puppet->Rig()->height * figure_->scale : tallest;
  // Only shrinks: a height of 5 gives 2.5 / 5 = 0.5, while a height of 2 gives 1.25, which is cut
  // to 1. A figure without a rig counts as `tallest` and keeps its scale. The lower limit of 0.1
  // prevents a division by zero.
  figure_->scale *= std::min(1.0f, tallest / std::max(height, 0.1f));
  const HeroData& data = hero.EntityData();
  // Applied after the fitting, so a hero's own scale can make the figure larger than `tallest`.
  figure_->scale *= useHeroEventScale_ ? data.heroEventViewerScale : data.heroViewerScale;
  figure_->position.y += data.heroViewerOffsetY;
  figure_->yaw += yaw_;
  figure.SetActive(true);
}

void HeroViewer::PlayAnimation(std::string_view name) {
  if (!loadedHero_ || !figure_) return;
  if (auto* puppet = figure_->Object().Get<engine::Puppet>()) puppet->Play(name);
  if (!loadedHero_->xml) return;
  // An animation without an entry still plays on the puppet, just without effects. If several
  // entries have the name, the effects of all of them are started.
  for (const AnimationEntry& entry : loadedHero_->xml->AnimationEntries)
    if (entry.Name == name)
      for (const AnimationEventFXList& event : entry.AnimationFX)
        for (const auto& block : event.FXList)
          if (auto effect = std::dynamic_pointer_cast<const VFXDataBlock>(block); effect && IsPlain(*effect))
            engine::Run(FireAnimationVFX(std::move(effect)), figure_.Get());
}

void HeroViewer::OnPointerClick(const engine::PointerEvent&) {
  PlayAnimation("fidget");
  onHeroViewClicked();
}

void HeroViewer::OnDrag(const engine::PointerEvent& event) {
  // One unit of horizontal drag turns the figure by one degree.
  if (figure_) figure_->yaw -= event.delta.x;
}

}  // namespace corvane
