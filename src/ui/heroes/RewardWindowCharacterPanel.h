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

/// What a fight or an exploration gave to one hero: the bar of its experience runs from what it was to what it is,
/// through new levels too.
class RewardWindowCharacterPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;

  /// Without results only the hero shows. `xpAlreadyGiven` says whether the hero's experience counts the reward in.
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
    float oldPart, newPart;  // of the way to the next level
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
  std::int64_t lastKnownHeroXP_ = -1;  // what the bar showed of that hero at last
};

}  // namespace corvane
