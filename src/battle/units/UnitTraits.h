#pragma once

#include <string>
#include <vector>

#include "account/TeamType.h"
#include "gamedata/HeroData.h"

namespace corvane {

/// Properties of a unit that do not depend on a battle. Clones copy them.
struct UnitTraits {
  std::string BaseXMLName;  ///< key in the table of heroes
  bool IsAscended = false;
  std::int32_t NaturalStars = 1;
  std::int32_t Stars = 0;
  std::int32_t Rank = 1;
  std::int64_t XP = 0;
  std::int64_t RankXP = 0;
  HeroType EntityType = HeroType::attack;
  std::string EntitySubType;  ///< role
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
  std::vector<std::string> ExternalAbilities;  ///< files of additional abilities
  std::vector<std::string> AbilityExclusions;  ///< AI names of abilities to omit
  std::vector<std::int32_t> AbilityUpgradeCount;
};

}  // namespace corvane
