#include "features/heroes/HeroViewer.h"

#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Tween.h"
#include "gamedata/GameData.h"
#include "ui/SafeSetActive.h"

namespace corvane {

using engine::Need;
using engine::Tween;

void HeroViewer::Bind(engine::Binding& bind) {
  bind("heroImage", heroImage_);
  bind("waitingSpinner", waitingSpinner_, Need::Optional);
  bind("playEffectOnLoad", playEffectOnLoad_, Need::Optional);
  bind.Value("playCelebrateOnLoad", playCelebrateOnLoad_, true);
}

void HeroViewer::OnCreated() { CleanUp(); }

void HeroViewer::OnDisabled() { SafeSetActive(waitingSpinner_, false); }

void HeroViewer::CleanUp() {
  loading_.Stop();
  isLoadingHero_ = false;
  loadedHero_ = nullptr;
  SafeSetActive(heroImage_, false);
  SafeSetActive(waitingSpinner_, false);
  SafeSetActive(playEffectOnLoad_, false);
}

void HeroViewer::SetHero(std::shared_ptr<BattleEntity> hero, bool, std::function<void()> onCharacterVisible) {
  CleanUp();
  if (!hero || !ActiveAndEnabled()) return;
  isLoadingHero_ = true;
  loading_ = Run(LoadAsync(std::static_pointer_cast<Character>(std::move(hero)), std::move(onCharacterVisible)));
}

engine::Routine HeroViewer::LoadAsync(std::shared_ptr<Character> hero, std::function<void()> onVisible) {
  SafeSetActive(waitingSpinner_, true);
  engine::Answer<engine::SpritePtr> picture;
  Services::Get<SpriteLoaderManager>().GetSprite("atlas-avatars", hero->Bundle(),
                                                 [picture](const auto& sprite) mutable { picture.Set(sprite); });
  const engine::SpritePtr sprite = co_await picture.Arrived();
  SafeSetActive(waitingSpinner_, false);
  if (!sprite) {
    isLoadingHero_ = false;
    co_return;
  }
  heroImage_->SetSprite(sprite);
  SafeSetActive(heroImage_, true);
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

void HeroViewer::PlayAnimation(std::string_view name) {
  if (!loadedHero_) return;
  engine::SceneObject& figure = heroImage_->Object();
  figure.SetScale({1, 1});
  const float stretch = name == "celebrate" ? 1.1f : 1.04f;
  Tween::Scale(figure, {2 - stretch, stretch}, 0.14f).Ease("OutQuad").Loop(2, true);
}

void HeroViewer::OnPointerClick(const engine::PointerEvent&) {
  PlayAnimation("fidget");
  onHeroViewClicked();
}

}  // namespace corvane
