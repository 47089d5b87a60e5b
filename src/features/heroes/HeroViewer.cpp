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
#include "ui/SafeSetActive.h"

namespace corvane {
namespace {

constexpr float tallest = 2.5f;  // that the camera of the viewer sees

}  // namespace

using engine::Need;
using LookPtr = std::shared_ptr<const engine::Template>;

void HeroViewer::Bind(engine::Binding& bind) {
  bind("space", space_);
  bind("waitingSpinner", waitingSpinner_, Need::Optional);
  bind("playEffectOnLoad", playEffectOnLoad_, Need::Optional);
  bind.Value("playCelebrateOnLoad", playCelebrateOnLoad_, true);
}

void HeroViewer::OnCreated() { CleanUp(false); }

void HeroViewer::OnDisabled() { SafeSetActive(waitingSpinner_, false); }

void HeroViewer::CleanUp(bool unloadBundle) {
  loading_.Stop();
  isLoadingHero_ = false;
  loadedHero_ = nullptr;
  if (figure_) figure_->Object().Destroy();
  if (unloadBundle) ForgetBundles();
  SafeSetActive(waitingSpinner_, false);
  SafeSetActive(playEffectOnLoad_, false);
}

void HeroViewer::ForgetBundles() {
  if (auto* manager = Services::Find<AssetBundleManager>())
    for (const std::string& bundle : bundles_) manager->UnloadAssetBundle(bundle);
  bundles_.clear();
}

void HeroViewer::SetHero(std::shared_ptr<BattleEntity> hero, bool unloadBundle,
                         std::function<void()> onCharacterVisible) {
  CleanUp(unloadBundle);
  if (!hero || !ActiveAndEnabled()) return;
  isLoadingHero_ = true;
  loading_ = Run(LoadAsync(std::static_pointer_cast<Character>(std::move(hero)), std::move(onCharacterVisible)));
}

engine::Routine HeroViewer::LoadAsync(std::shared_ptr<Character> hero, std::function<void()> onVisible) {
  SafeSetActive(waitingSpinner_, true);
  const std::string bundle(hero->BundleParent());
  const Loaded<LookPtr> look = co_await Assets::Load<LookPtr>(bundle, hero->Bundle()).Arrived();
  SafeSetActive(waitingSpinner_, false);
  if (!look) {
    isLoadingHero_ = false;
    co_return;
  }
  UseOnce(bundle);
  look_ = look.asset;
  Place(*hero);
  co_await AddPersistentEffects(hero);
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

/// However many heroes of it were shown.
void HeroViewer::UseOnce(const std::string& bundle) {
  if (bundles_.insert(bundle).second) return;
  if (auto* manager = Services::Find<AssetBundleManager>()) manager->UnloadAssetBundle(bundle);
}

engine::Routine HeroViewer::AddPersistentEffects(std::shared_ptr<Character> hero) {
  if (!hero->xml) co_return;
  for (const auto& block : hero->xml->PersistentVFX) {
    const auto* effect = dynamic_cast<const VFXDataBlock*>(block.get());
    const auto path = effect ? Split(effect->name, '\\') : std::vector<std::string_view>();
    if (path.size() < 2) continue;
    const std::string bundle(path[1]), asset(path.back());
    const Loaded<LookPtr> look = co_await Assets::Load<LookPtr>(bundle, asset).Arrived();
    auto* puppet = figure_ ? figure_->Object().Get<engine::Puppet>() : nullptr;
    if (!look || !puppet) continue;
    UseOnce(bundle);
    engine::SceneObject& place = puppet->LocatorObject(convertToString(effect->spawnLocator, locatorMembers));
    engine::SceneObject& shown = engine::Templates::Build(*look.asset, &place);
    shown.GetOrAdd<engine::Spot>().position = effect->spawnOffset;
    shown.SetActive(true);
  }
}

void HeroViewer::Place(const Character& hero) {
  engine::SceneObject& figure = engine::Templates::Build(*look_, &space_->Object());
  figure_ = &figure.GetOrAdd<engine::Spot>();
  const auto* puppet = figure.Get<engine::Puppet>();
  const float height = puppet && puppet->Rig() ? puppet->Rig()->height * figure_->scale : tallest;
  figure_->scale *= std::min(1.0f, tallest / std::max(height, 0.1f));
  figure_->scale *= hero.EntityData().heroViewerScale;
  figure_->position.y += hero.EntityData().heroViewerOffsetY;
  figure.SetActive(true);
}

void HeroViewer::PlayAnimation(std::string_view name) {
  if (!loadedHero_ || !figure_) return;
  if (auto* puppet = figure_->Object().Get<engine::Puppet>()) puppet->Play(name);
}

void HeroViewer::OnPointerClick(const engine::PointerEvent&) {
  PlayAnimation("fidget");
  onHeroViewClicked();
}

void HeroViewer::OnDrag(const engine::PointerEvent& event) {
  if (figure_) figure_->yaw -= event.delta.x;
}

}  // namespace corvane
