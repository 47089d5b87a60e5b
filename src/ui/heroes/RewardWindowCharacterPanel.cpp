/*
 * Shows what a reward gave one hero: the XP bar runs from the old to the new value, while the bar
 * for rank XP is set at once. setCharacter stops what is still running, prepares portrait and
 * sliders, and works out whether this hero gained anything. ShowXP turns XP into levels and parts
 * of levels and hands them to the coroutine AnimateRewards. The last hero and XP are remembered,
 * so showing the same hero again does not repeat the gain in the bar.
 */
#include "ui/heroes/RewardWindowCharacterPanel.h"

#include "battle/units/Character.h"
#include "battle/units/HeroTables.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "foundation/Numbers.h"
#include "gamedata/FromGameData.h"
#include "protocol/hero.h"
#include "protocol/reward.h"
#include "ui/controls/QxSliderExtensions.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {

using engine::Need;

namespace {

int ANIM_FRAMES() { return GameData::Current().gameDefs.GetOr("xp_gain_anim_frames", 120); }

/// Returns the progress within the level.
float PartOfLevel(std::int64_t xp, int level, const Character& hero) {
  // At the highest level the bar is full, and the tables are not asked for a level beyond it.
  if (level >= hero.GetMaxLevelForStars()) return 1;
  const auto& tables = *FromGameData<HeroTables>();
  const std::int64_t begin = tables.xpRequiredForLevelAtStars(level, hero.Stars);
  const std::int64_t length = tables.xpRequiredForLevelAtStars(level + 1, hero.Stars) - begin;
  // If the level begins at 100 XP and the next at 300, 150 XP give 50 / 200 = 0.25. A level
  // without length counts as full, which avoids dividing by zero.
  return length > 0 ? static_cast<float>(xp - begin) / static_cast<float>(length) : 1;
}

bool Has(const std::vector<QxGukey>& ids, const QxGukey& id) { return std::ranges::find(ids, id) != ids.end(); }

}  // namespace

void RewardWindowCharacterPanel::RewardXPWindowSlider::Bind(engine::Binding& bind) {
  bind("plusAmtText", plusAmtText);
  bind("eventText", eventText, Need::Optional);
  bind("xpBar", xpBar);
}

void RewardWindowCharacterPanel::RewardXPWindowSlider::Show(bool shown) {
  Object().SetActive(shown);
  // Both texts are cleared even when the slider is shown, as ShowGain and ShowEvent each write
  // only one of them, and ShowGain nothing for a gain of 0.
  NullSafeSetText(plusAmtText, "");
  NullSafeSetText(eventText, "");
}

void RewardWindowCharacterPanel::RewardXPWindowSlider::ShowGain(const char* key, std::int64_t gain) {
  if (gain > 0) NullSafeSetTextFromLoc(plusAmtText, key, {gain});
}

void RewardWindowCharacterPanel::RewardXPWindowSlider::ShowEvent(const char* key) {
  NullSafeSetTextFromLoc(eventText, key);
}

void RewardWindowCharacterPanel::Bind(engine::Binding& bind) {
  bind("characterPortrait", characterPortrait_);
  bind("xp", xp_);
  bind("rankXp", rankXp_, Need::Optional);
}

void RewardWindowCharacterPanel::setCharacter(std::shared_ptr<Character> hero, const QxReward_RewardDefinition& reward,
                                              bool showResults, bool xpAlreadyGiven) {
  if (!hero) return;
  // A running animation would go on writing to the same bar and level label for the previous call.
  animation_.Stop();
  bar_.Stop();
  xp_->Show(showResults);
  if (rankXp_) rankXp_->Show(showResults && hero->isRankUnlocked());
  characterPortrait_->setCharacter(hero);
  if (!showResults) return;
  const QxGukey& id = hero->uniqueID;
  // The reward can name its heroes by id or as complete items; either is enough.
  const bool gainedXP =
      Has(reward.heroXpUpdatedHeroIDs, id) ||
      std::ranges::find(reward.heroXpUpdatedHeroes, id, &QxItem_HeroItem::uniqueID) != reward.heroXpUpdatedHeroes.end();
  ShowXP(*hero, gainedXP ? reward.heroXPReward : 0, xpAlreadyGiven);
  if (rankXp_ && hero->isRankUnlocked())
    ShowRankXP(*hero, Has(reward.rankXpUpdatedHeroIDs, id) ? reward.rankXPReward : 0, xpAlreadyGiven);
}

void RewardWindowCharacterPanel::ShowXP(const Character& hero, std::int64_t gain, bool xpAlreadyGiven) {
  // With 500 XP and a gain of 80, the bar runs from 420 to 500 if the hero already has the gain,
  // otherwise from 500 to 580.
  const std::int64_t newXP = xpAlreadyGiven ? hero.XP : SaturatingAdd(hero.XP, gain);
  // For the same hero the bar starts where it last ended. A negative value counts as not known.
  const bool isShownAgain = lastHero_ == hero.uniqueID && lastKnownHeroXP_ >= 0;
  const std::int64_t oldXP = isShownAgain ? lastKnownHeroXP_ : SaturatingAdd(newXP, -gain);
  lastHero_ = hero.uniqueID;
  lastKnownHeroXP_ = newXP;

  const int oldLevel = hero.GetLevelForXp(oldXP), newLevel = hero.GetLevelForXp(newXP);
  const Levels levels{PartOfLevel(oldXP, oldLevel, hero), PartOfLevel(newXP, newLevel, hero), oldLevel, newLevel,
                      hero.GetMaxLevelForStars()};
  // The level before the reward decides, so a hero who only now reaches the maximum still sees the
  // gain.
  if (oldLevel >= levels.maxLevel)
    xp_->ShowEvent("reward_character_xp_max");
  else
    xp_->ShowGain("reward_character_xp", gain);
  animation_ = engine::Run(AnimateRewards(levels), this);
}

void RewardWindowCharacterPanel::ShowRankXP(const Character& hero, std::int64_t gain, bool xpAlreadyGiven) {
  const std::int64_t newXP = xpAlreadyGiven ? hero.RankXP : SaturatingAdd(hero.RankXP, gain);
  // Unlike ShowXP, this remembers nothing and derives the old value from the gain each time. With
  // a maximum of 200, a gain of 50 that leads to 200 starts at 150, so the gain is shown beside a
  // full bar.
  const std::int64_t oldXP = SaturatingAdd(newXP, -gain), max = hero.GetMaxRankXPForRank();
  if (oldXP >= max)
    rankXp_->ShowEvent("reward_character_rank_xp_max");
  else if (gain > 0)
    rankXp_->ShowGain("reward_character_rankxp", gain);
  else  // otherwise the bar would have no text
    rankXp_->ShowEvent(("label_rank_" + std::to_string(hero.Rank)).c_str());
  SafeSetValue(rankXp_->xpBar, max > 0 ? static_cast<float>(newXP) / static_cast<float>(max) : 1);
}

void RewardWindowCharacterPanel::ShowLevel(int level) {
  NullSafeSetTextFromLoc(characterPortrait_->LevelText(), "hero_level", {level});
}

// Takes the levels by value, because the coroutine outlives the local variable in ShowXP.
engine::Routine RewardWindowCharacterPanel::AnimateRewards(Levels levels) {
  const auto fill = [this](float from, float to, int frames) {
    SafeSetValue(xp_->xpBar, from);
    // The running fill is kept in bar_ so that setCharacter can stop it.
    return bar_ = SafeSetValueAnimated(xp_->xpBar, from, to, frames);
  };
  ShowLevel(levels.oldLevel);
  if (levels.newLevel == levels.oldLevel) {
    co_await fill(levels.oldPart, levels.newPart, ANIM_FRAMES()).Finished();
    co_return;
  }
  const int gained = levels.newLevel - levels.oldLevel;
  // The first fill gets shorter the more levels were gained: of 120 frames, one level leaves 120 /
  // 2 = 60 and two leave 120 / 5 = 24. Levels in between are not played one by one; the label
  // jumps to the new level.
  const float frames =
      static_cast<float>(ANIM_FRAMES()) / (static_cast<float>(gained) * static_cast<float>(gained) + 1);
  co_await fill(levels.oldPart, 1, TruncateToInt32(frames)).Finished();
  ShowLevel(levels.newLevel);
  // At the maximum the bar stays full instead of starting again from 0.
  if (levels.newLevel >= levels.maxLevel) co_return xp_->ShowEvent("reward_character_xp_max");
  xp_->ShowEvent("reward_character_xp_levelup");
  co_await fill(0, levels.newPart, ANIM_FRAMES()).Finished();
}

}  // namespace corvane
