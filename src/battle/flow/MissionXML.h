#pragma once

#include "battle/flow/StageXML.h"
#include "battle/units/CharacterFilter.h"

namespace corvane {

extern const Kinds<CharacterFilter> missionLaunchFilterKinds;

/// A mission: how many heroes the player takes, and the stages they fight through.
struct MissionXML {
  static constexpr const char* XmlRoot = "mission";

  struct FactorWeight {
    ElementType Factor = ElementType::Fire;
    std::int32_t Weight = 0;
    void Describe(Fields& f);
  };

  struct EnemyWeight {
    std::string BaseCharacter;  ///< without its element
    std::int32_t Weight = 0;
    std::string Tag;
    bool Ascended = false;
    void Describe(Fields& f);
  };

  /// What enemies are drawn from whose entry says so.
  struct EnemyPool {
    std::string Tag;
    std::int32_t Stars = 0;
    std::int32_t Level = 0;
    std::int32_t Rank = 0;
    std::optional<std::vector<FactorWeight>> Factors;
    std::vector<EnemyWeight> Enemies;
    void Describe(Fields& f);
  };

  std::int32_t TeamSize = 5;
  std::int32_t AllySize = 1;       ///< heroes borrowed of friends
  Rules<CharacterFilter> Filters;  ///< which heroes may take part
  EnemyPool Pool;
  std::vector<StageXML> Stages;
  void Describe(Fields& f);
};

}  // namespace corvane
