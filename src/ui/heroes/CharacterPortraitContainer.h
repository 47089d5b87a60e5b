#pragma once

#include <memory>
#include <string>

#include "engine/Binding.h"
#include "ui/controls/SafeSetActive.h"

namespace engine {
class Image;
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class BattleEntity;
class Character;
class CharacterPortraitContainer;
class LongPressEventTrigger;
class LongPressEventTriggerWithDrag;
class QxGuildWar2_CharacterDamageData;
class StarWidget;

/// Shows a hero's injuries from earlier battles. Calls `SetCharacterHealthFraction` of the portrait.
class PortraitDamageVis : public engine::Component {
 public:
  virtual void SetDamageData(CharacterPortraitContainer& portrait, const QxGuildWar2_CharacterDamageData& damage) = 0;
};

/// A hero in lists, teams and choosers, with picture, stars, level, element and marks. A long press opens details. The
/// template defines its parts:
///
///   { "name": "target", "use": "CharacterPortraitContainer" }      bind("target", target_);
///   target_->setCharacter(hero);
class CharacterPortraitContainer : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Null clears the portrait. A rank modifier of 2 replaces the stars by the badge of the second rank.
  virtual void setCharacter(std::shared_ptr<BattleEntity> hero, int rankModifier = 1);
  const std::shared_ptr<Character>& GetCharacter() const { return character_; }

  virtual void SetCharacterDamageData(const QxGuildWar2_CharacterDamageData& damage);
  /// Takes 0 to 1.
  virtual void SetCharacterHealthFraction(float healthFraction, bool characterHealthBarsEnabled);
  virtual void showSkillUpIcon(bool show);
  const engine::Ref<engine::Text>& LevelText() const { return levelText_; }

  /// For lists from which heroes can be dragged. The returned trigger reports the drags.
  LongPressEventTriggerWithDrag& SwitchToDragable();

  bool longPressEnabled = true;
  bool shortPressEnabled = false;
  bool showsHeroCollectionOnPress = false;
  bool showsCombatStatsOnPress = false;

 protected:
  virtual void OnLongPress();
  virtual void OnShortPress();
  /// Called when the hero's picture is loaded.
  virtual void CharacterImageLoaded() {}
  bool IsReady() const { return ready_; }
  void SetReady() { ready_ = true; }

  engine::Ref<engine::Image> leaderSkillIndicatorImage_;
  engine::Ref<engine::Image> busyImage_;
  engine::Ref<engine::Image> factorImage_;
  engine::Ref<engine::SceneObject> levelBadge_;
  engine::Ref<StarWidget> starsWidget_;

 private:
  void ShowHero();
  void ShowNobody();
  void ShowFrame(const char* sprite);
  void TellMore();

  engine::Ref<engine::Image> characterImage_;
  engine::Ref<engine::Image> frame_;
  engine::Ref<engine::Image> artifactFrameImage_;
  engine::Ref<engine::Image> artifactEquippedImage_;
  engine::Ref<engine::Image> skillUpIcon_;
  engine::Ref<engine::Text> nameText_;
  engine::Ref<engine::Text> levelText_;
  engine::Ref<engine::Slider> healthBar_;
  engine::Ref<PortraitDamageVis> damageVis_;
  bool alwaysShowCharacterName_ = false;

  std::shared_ptr<Character> character_;
  int rankModifier_ = 1;
  bool ready_ = false;
  std::string loadedHero_;  // hero of the last requested picture
};

/// Fills each portrait with a hero and hides the remaining ones.
template <class Portraits, class Heroes>
void ShowCharacters(const Portraits& portraits, const Heroes& heroes) {
  for (std::size_t i = 0; i < portraits.size(); ++i) {
    SafeSetActive(portraits[i], i < heroes.size());
    if (i < heroes.size()) portraits[i]->setCharacter(heroes[i]);
  }
}

}  // namespace corvane
