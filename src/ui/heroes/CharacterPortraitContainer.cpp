/*
 * Draws a hero into the parts its template provides and opens a dialog about the hero on a press.
 * A hero may be set before OnCreated: it is then only stored, and OnCreated draws it. After that,
 * setCharacter leads to ShowHero or, for null, to ShowNobody, and a roster change for the same
 * hero leads to ShowHero again. One portrait can show several heroes in turn, so ShowHero switches
 * marks off as well as on.
 */
#include "ui/heroes/CharacterPortraitContainer.h"

#include "account/events.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "foundation/EnumTable.h"
#include "ui/controls/LongPressEventTrigger.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/HeroDialogs.h"
#include "ui/heroes/StarWidget.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

void CharacterPortraitContainer::Bind(engine::Binding& bind) {
  bind("characterImage", characterImage_);
  bind("frame", frame_, Need::Optional);
  bind("starsWidget", starsWidget_, Need::Optional);
  bind("factorImage", factorImage_, Need::Optional);
  bind("levelBadge", levelBadge_, Need::Optional);
  bind("levelText", levelText_, Need::Optional);
  bind("nameText", nameText_, Need::Optional);
  bind("busyImage", busyImage_, Need::Optional);
  bind("leaderSkillIndicatorImage", leaderSkillIndicatorImage_, Need::Optional);
  bind("artifactFrameImage", artifactFrameImage_, Need::Optional);
  bind("artifactEquippedImage", artifactEquippedImage_, Need::Optional);
  bind("skillUpIcon", skillUpIcon_, Need::Optional);
  bind("healthBar", healthBar_, Need::Optional);
  bind("damageVis", damageVis_, Need::Optional);
  bind.Value("alwaysShowCharacterName", alwaysShowCharacterName_);
  bind.Value("longPressEnabled", longPressEnabled, true);
  bind.Value("shortPressEnabled", shortPressEnabled);
  bind.Value("showsHeroCollectionOnPress", showsHeroCollectionOnPress);
  bind.Value("showsCombatStatsOnPress", showsCombatStatsOnPress);
}

void CharacterPortraitContainer::OnCreated() {
  // Must be set before the call of setCharacter below, which only stores the hero while this is
  // false.
  ready_ = true;
  if (healthBar_) healthBar_->SetReadOnly(true);
  // Hidden before the hero is drawn, because ShowHero can turn the leader mark on again.
  SafeSetActive(busyImage_, false);
  SafeSetActive(leaderSkillIndicatorImage_, false);
  SafeSetActive(skillUpIcon_, false);
  // Draws the hero stored earlier, or the empty portrait. The call is virtual, so overrides in
  // derived classes run here too.
  setCharacter(character_, rankModifier_);
  auto& press = Object().GetOrAdd<LongPressEventTrigger>();
  press.onLongPress.Add(Bound(this, [this] { OnLongPress(); }));
  press.onShortPress.Add(Bound(this, [this] { OnShortPress(); }));
  Listen<CharacterRosterChangeMessage>([this](const auto& change) {
    // A change without a hero would match the null character_ of an empty portrait, and ShowHero
    // dereferences it.
    if (change.hero && change.hero == character_) ShowHero();
  });
}

LongPressEventTriggerWithDrag& CharacterPortraitContainer::SwitchToDragable() {
  // If the plain trigger stayed, two triggers would call OnLongPress. The new one is connected to
  // the long press only, so it does not call OnShortPress.
  if (auto* press = Object().Get<LongPressEventTrigger>()) Object().Remove(*press);
  auto& press = Object().Add<LongPressEventTriggerWithDrag>();
  press.onLongPress.Add(Bound(this, [this] { OnLongPress(); }));
  return press;
}

void CharacterPortraitContainer::setCharacter(std::shared_ptr<BattleEntity> hero, int rankModifier) {
  character_ = std::static_pointer_cast<Character>(std::move(hero));  // Character is the only derived class
  rankModifier_ = rankModifier;
  if (!ready_) return;
  character_ ? ShowHero() : ShowNobody();
}

void CharacterPortraitContainer::ShowNobody() {
  for (const auto& part : {factorImage_, leaderSkillIndicatorImage_, artifactEquippedImage_, artifactFrameImage_,
                           skillUpIcon_, characterImage_})
    SafeSetActive(part, false);
  // Texts need their own loop, because the elements of a braced list must share one type.
  for (const auto& part : {nameText_, levelText_}) SafeSetActive(part, false);
  SafeSetActive(starsWidget_, false);
  SafeSetActive(levelBadge_, false);
  SafeSetActive(healthBar_, false);
  SafeSetActive(damageVis_, false);
  // Makes the next hero request a picture even if it is the one shown before.
  loadedHero_.clear();
  ShowFrame("heroFrame");
}

void CharacterPortraitContainer::ShowHero() {
  // Callers make sure that character_ is set. Skill heroes show no stars, badge, level or element,
  // while XP heroes only lack the level number.
  const Character& hero = *character_;
  const bool isXp = hero.EntityData().isXpHero;
  const bool isSkill = hero.EntityData().isSkillHero;

  if (alwaysShowCharacterName_ && nameText_) {
    SafeSetActive(nameText_, true);
    nameText_->SetText(hero.LocalizedName());
  }
  if (starsWidget_) {
    starsWidget_->SetEntity(hero, rankModifier_ == 2 ? SpecialStarRanks::BronzeRank2 : SpecialStarRanks::None);
    SafeSetActive(starsWidget_, !isSkill);
  }
  SafeSetActive(levelBadge_, !isSkill);
  SafeSetActive(levelText_, !isSkill && !isXp);
  if (!isSkill && !isXp) NullSafeSetTextFromLoc(levelText_, "label_number", {hero.Level()});
  SafeSetActive(factorImage_, !isSkill);
  // The element picture is a badge when there is a level number to go with it. XP heroes and
  // templates without a level text get the plain icon instead.
  if (!isSkill)
    SafeSetSpriteAsync(
        factorImage_, "shared-dynamic",
        (isXp || !levelText_ ? "icon" : "levelBadge") + std::string(convertToString(hero.Element, elementNames)),
        emptyUntilLoaded);

  SafeSetActive(leaderSkillIndicatorImage_, hero.getLeaderAbility() != nullptr);
  SafeSetActive(artifactEquippedImage_, hero.IsArtifactEquipped);
  // Does not depend on an equipped artifact: a usable hero with three natural stars has the frame
  // even when it is empty.
  SafeSetActive(artifactFrameImage_, hero.NaturalStars >= 3 && hero.IsUsableInCombat());

  SafeSetActive(characterImage_, true);
  // A roster change redraws the same hero, so the picture is requested only for a different name.
  // CharacterImageLoaded is not called again in that case.
  if (loadedHero_ != hero.XmlName()) {
    loadedHero_ = hero.XmlName();
    SpriteOptions options = emptyUntilLoaded;
    options.callback = Bound(this, [this](const engine::SpritePtr& sprite) {
      // The portrait may have been cleared while the picture was loading, so derived classes are
      // told only if there is still a hero.
      if (sprite && character_) CharacterImageLoaded();
    });
    SafeSetSpriteAsync(characterImage_, "atlas-avatars", hero.Bundle(), std::move(options));
  }
  SafeSetActive(frame_, true);
  // Gold needs all three conditions. An ascendable hero whose skills are not at their maximum
  // keeps the plain frame.
  ShowFrame(hero.IsUsableInCombat() && hero.IsAscendable() && hero.isMaxSkilled() ? "heroFrameGold" : "heroFrame");
}

void CharacterPortraitContainer::ShowFrame(const char* sprite) {
  SpriteOptions options = emptyUntilLoaded;
  options.border = {6, 6, 6, 6};
  SafeSetSpriteAsync(frame_, "shared", sprite, std::move(options));
}

void CharacterPortraitContainer::SetCharacterDamageData(const QxGuildWar2_CharacterDamageData& damage) {
  if (!damageVis_) return;
  // ShowNobody turns this part off and ShowHero leaves it alone, so it is turned on here.
  damageVis_->Object().SetActive(true);
  damageVis_->SetDamageData(*this, damage);
}

void CharacterPortraitContainer::SetCharacterHealthFraction(float healthFraction, bool characterHealthBarsEnabled) {
  if (!healthBar_) return;
  healthBar_->SetValue(healthFraction);
  // ShowHero does not bring back a bar that ShowNobody has hidden. After a null hero, this call is
  // needed to show it.
  SafeSetActive(healthBar_, characterHealthBarsEnabled);
}

void CharacterPortraitContainer::showSkillUpIcon(bool show) { SafeSetActive(skillUpIcon_, show); }

void CharacterPortraitContainer::OnLongPress() {
  if (longPressEnabled) TellMore();
}

void CharacterPortraitContainer::OnShortPress() {
  if (shortPressEnabled) TellMore();
}

void CharacterPortraitContainer::TellMore() {
  if (!character_) return;
  // If both flags are set, the collection wins over the combat stats. With neither, the summary
  // opens.
  const auto present = showsHeroCollectionOnPress ? &PresentHeroCollectionDialogForCharacter
                       : showsCombatStatsOnPress  ? &PresentCombatStatsForCharacter
                                                  : &PresentCharacterSummaryDialogForCharacter;
  // The hero is captured by value, so the dialog is about the one that was pressed even if the
  // portrait has changed by the time the equipment is loaded.
  Character::LoadEquipmentIfNeeded({character_}, [present, hero = character_] { present(hero); });
}

}  // namespace corvane
