/*
 * Predicates that decide which hero may be spent on, or grouped with, another one, judged from the
 * kind flags in EntityData() and from the stars, archetype, name and ID of the heroes. They change
 * no state, so they can be called in any order or bound into a CharacterFilter_Delegate. The
 * evolution, training and ranking tests do not compare uniqueID; IsHeroUsableInFusion and
 * IsHeroPartOfFamily are the ones that exclude the target itself.
 */
#include "battle/units/CharacterFilter.h"

#include "battle/units/Character.h"

namespace corvane {

bool IsHeroUsableAsFusionTarget(const Character& hero) {
  const HeroData& data = hero.EntityData();
  if (data.isXpHero || data.isSkillHero || data.isRankHero) return false;
  // An evo hero needs max level and a star count other than 5. One that passes still has to meet
  // the conditions below.
  if (data.isEvoHero && (!hero.IsMaxLevel() || hero.Stars == 5)) return false;
  if (!hero.IsMaxLevel() || !hero.isMaxStar() || !hero.isMaxSkilled()) return true;
  // Only heroes with level, stars and skills all at maximum get here, so rank is the growth still
  // tested.
  return !hero.isMaxRank() && hero.IsAscendable() && hero.NaturalStars >= 3;
}

bool IsHeroUsableInEvolution(const Character& target, const Character& hero) {
  const HeroData& data = hero.EntityData();
  return !data.isXpHero && !data.isSkillHero && !data.isRankHero && hero.Stars == target.Stars;
}

bool IsHeroUsableInEvolutionOrTraining(const Character& target, const Character& hero) {
  const HeroData& data = hero.EntityData();
  if (data.isXpHero || data.isRankHero) return false;
  if (hero.Stars == target.Stars) return true;
  return (hero.Archetype == target.Archetype || data.isSkillHero) && !target.EntityData().isEvoHero;
}

bool IsHeroUsableInTraining(const Character& target, const Character& hero) {
  const HeroData& data = hero.EntityData();
  return !data.isXpHero && !data.isRankHero && (hero.Archetype == target.Archetype || data.isSkillHero);
}

bool IsHeroUsableInRanking(const Character& target, const Character& hero) {
  const HeroData& data = hero.EntityData();
  if (data.isXpHero || data.isSkillHero || data.isEvoHero) return false;
  return data.isRankHero || (hero.XmlName() == target.XmlName() && hero.IsMaxLevel() && hero.isMaxStar());
}

bool IsHeroUsableInFusion(std::span<const QxGukey> busyIDs, const Character& target, const Character& hero) {
  return hero.uniqueID != target.uniqueID && std::ranges::count(busyIDs, hero.uniqueID) == 0 &&
         !hero.EntityData().isRankHero;
}

bool IsHeroPartOfFamily(const Character& target, const Character& hero) {
  return hero.uniqueID != target.uniqueID && hero.Archetype == target.Archetype;
}

}  // namespace corvane
