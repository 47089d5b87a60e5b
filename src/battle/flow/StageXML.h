#pragma once

#include "gamedata/ElementType.h"
#include "gamedata/Fields.h"

namespace corvane {

struct AbilityPassiveEffect;

/// The definition of a stage, with its enemies and rules.
struct StageXML {
  static constexpr const char* XmlRoot = "stage";

  struct EnemyEntryStatMod {
    std::string ModKey;
    float ModValue = 0;
    void Describe(Fields& f);
  };

  struct EnemyEntry {
    bool Pool = false;      ///< choose from the mission's pool
    std::string Character;  ///< hero without its element
    std::string Battleship;
    std::string AIName;
    std::string Tag;  ///< columns of the node levels that define stars, level, rank and skills
    bool Ascended = false;
    std::int32_t Stars = 0;
    std::int32_t Level = 0;
    std::int32_t Rank = 0;
    ElementType Factor = ElementType::Fire;
    bool Boss = false;
    float Scale = 0;
    float ApproachMod = 0;
    std::string OwnerGukey;
    std::string HeroGukey;
    std::vector<EnemyEntryStatMod> EnemyEntryStatMods;
    std::vector<std::string> AbilityExlusions;
    std::vector<std::string> ExternalXMLStrings;  ///< additional abilities
    bool ArtifactEquippedOnBackingCharacter = false;
    void Describe(Fields& f);
  };

  struct TowerEntry {
    std::string Character;
    std::int32_t Stars = 0;
    std::int32_t Level = 0;
    std::int32_t Rank = 0;
    ElementType Factor = ElementType::Fire;
    bool Ascended = false;
    std::string AIName;
    void Describe(Fields& f);
  };

  std::int32_t clearEffects = 1;
  float healPercent = 0.2f;
  std::string Arena;
  bool DisableActionCameras = false;
  Rules<AbilityPassiveEffect> PassiveEffects;
  std::vector<EnemyEntry> Enemies;
  std::vector<TowerEntry> Towers;
  std::vector<TowerEntry> Airships;
  void Describe(Fields& f);
};

}  // namespace corvane
