#pragma once

#include <string>
#include <vector>

#include "account/TeamType.h"
#include "gamedata/HeroData.h"

namespace corvane {

/// What is true of a unit in and out of battle; its clones take it over.
struct UnitTraits {
  std::string BaseXMLName;  ///< its key in the table of heroes
  bool IsAscended = false;
  std::int32_t NaturalStars = 1;
  std::int32_t Stars = 0;
  std::int32_t Rank = 1;
  std::int64_t XP = 0;
  std::int64_t RankXP = 0;
  HeroType EntityType = HeroType::attack;
  std::string EntitySubType;  ///< its role
  ElementType Element = ElementType::Fire;
  FactionType Faction = FactionType::None;
  std::string Archetype;
  TeamType teamType = TeamType::Player;
  bool IsLeader = false;
  bool IsBoss = false;
  bool IsLocked = false;
  bool IsArtifactEquipped = false;
  bool CommanderSkillDisabled = false;
  std::string AIName;
  float VisualScale = 1;
  float ApproachMult = 1;
  std::vector<std::string> ExternalAbilities;  ///< files of further ones than its definition gives
  std::vector<std::string> AbilityExclusions;  ///< AI names of those that it must not have
  std::vector<std::int32_t> AbilityUpgradeCount;
};

}  // namespace corvane
