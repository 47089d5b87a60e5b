#pragma once

#include "battle/flow/StageXML.h"
#include "battle/units/CharacterFilter.h"

namespace corvane {

extern const Kinds<CharacterFilter> missionLaunchFilterKinds;

/// The definition of a mission, with its team size and stages.
struct MissionXML {
  static constexpr const char* XmlRoot = "mission";

  struct FactorWeight {
    ElementType Factor = ElementType::Fire;
    std::int32_t Weight = 0;
    void Describe(Fields& f);
  };

  struct EnemyWeight {
    std::string BaseCharacter;  ///< hero without its element
    std::int32_t Weight = 0;
    std::string Tag;
    bool Ascended = false;
    void Describe(Fields& f);
  };

  /// Candidates for enemies that a stage takes from the pool.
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
  std::int32_t AllySize = 1;       ///< number of heroes borrowed from friends
  Rules<CharacterFilter> Filters;  ///< heroes that can take part
  EnemyPool Pool;
  std::vector<StageXML> Stages;
  void Describe(Fields& f);
};

}  // namespace corvane
