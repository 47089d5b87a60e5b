#pragma once

#include <memory>

#include "engine/Binding.h"
#include "foundation/QxGukey.h"

namespace engine {
class Slider;
class Text;
}  // namespace engine

namespace corvane {

class Character;
class CharacterPortraitContainer;
class QxReward_RewardDefinition;

/// The result of a battle or exploration for one hero. The experience bar moves from the old to the new value, also
/// through several levels.
class RewardWindowCharacterPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  /// Without results it only shows the hero. `xpAlreadyGiven` is true if the hero's experience already includes the
  /// reward.
  void setCharacter(std::shared_ptr<Character> hero, const QxReward_RewardDefinition& reward, bool showResults,
                    bool xpAlreadyGiven);

 private:
  struct RewardXPWindowSlider : engine::Component {
    void Bind(engine::Binding& bind) override;
    void Show(bool shown);
    void ShowGain(const char* key, std::int64_t gain);
    void ShowEvent(const char* key);
    engine::Ref<engine::Text> eventText, plusAmtText;
    engine::Ref<engine::Slider> xpBar;
  };
  struct Levels {
    float oldPart, newPart;  // progress to the next level
    int oldLevel, newLevel, maxLevel;
  };

  void ShowXP(const Character& hero, std::int64_t gain, bool xpAlreadyGiven);
  void ShowRankXP(const Character& hero, std::int64_t gain, bool xpAlreadyGiven);
  void ShowLevel(int level);
  engine::Routine AnimateRewards(Levels levels);

  engine::Ref<CharacterPortraitContainer> characterPortrait_;
  engine::Ref<RewardXPWindowSlider> xp_, rankXp_;
  engine::RoutineHandle animation_, bar_;
  QxGukey lastHero_;
  std::int64_t lastKnownHeroXP_ = -1;  // last displayed experience of this hero
};

}  // namespace corvane
