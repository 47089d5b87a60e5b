#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "gamedata/ElementType.h"

namespace corvane {

class BattleEntity;
class Character;
enum class BusyContext : std::int32_t;

// What a unit must be, and the rank that it must have at least.
struct CharacterReq {
  std::string xmlName;  ///< of either form
  std::int32_t rank;
  bool MeetsRequirement(const BattleEntity& unit) const;
  bool operator==(const CharacterReq&) const = default;
};
struct ArchetypeReq {
  std::string archetype;
  std::int32_t rank;
  bool MeetsRequirement(const BattleEntity& unit) const;
  bool operator==(const ArchetypeReq&) const = default;
};
struct RankReq {
  std::int32_t rank;
  bool MeetsRequirement(const BattleEntity& unit) const;
  bool operator==(const RankReq&) const = default;
};
struct ElementReq {
  ElementType element;
  std::int32_t rank;
  bool MeetsRequirement(const BattleEntity& unit) const;
  bool operator==(const ElementReq&) const = default;
};

/// The heroes that a team must have to be let into a region or to a node. Tables write them between commas, each with a
/// rank if it matters: "Fire, Fire, rank:3, knight_water:2". Any two of several are enough with "settings:any:2".
class HeroRequirements {
 public:
  HeroRequirements() = default;
  /// Unknown words are reported and left out.
  explicit HeroRequirements(std::string text);

  bool HasRequirements() const {
    return !characters_.empty() || !archetypes_.empty() || !ranks_.empty() || !elements_.empty();
  }
  /// Places of the team can be empty. Heroes that are busy in that context don't count. One hero can be the fire hero
  /// that is wanted and the one of rank 3 too, but not two fire heroes.
  bool HasMetRequirements(std::span<const std::shared_ptr<Character>> heroes, BusyContext busyContext) const;

  /// In one line.
  std::string BuildHeroRegionCellRequirementsList() const;
  /// Line by line.
  std::string BuildHeroPanelString(bool isRed) const;

 private:
  void Add(std::string_view entry);
  void FoldArchetypes();
  std::string Header(bool always) const;
  void BuildStringList(bool useLongStrings, const std::function<void(const std::string& text)>& append) const;

  // In the order of the text.
  std::vector<CharacterReq> characters_;
  std::vector<ArchetypeReq> archetypes_;
  std::vector<RankReq> ranks_;
  std::vector<ElementReq> elements_;
  bool anyIsEnough_ = false;
  std::int32_t anyRequirementCount_ = 1;
};

}  // namespace corvane
