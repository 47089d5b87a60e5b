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

// Requirements for a unit, each with a minimum rank.
struct CharacterReq {
  std::string xmlName;  ///< of the normal or ascended form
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

/// The heroes that a team needs for a region or node. Tables separate them with commas and can add a rank: "Fire, Fire,
/// rank:3, knight_water:2". "settings:any:2" requires only two of them.
class HeroRequirements {
 public:
  HeroRequirements() = default;
  /// Reports and ignores unknown words.
  explicit HeroRequirements(std::string text);

  bool HasRequirements() const {
    return !characters_.empty() || !archetypes_.empty() || !ranks_.empty() || !elements_.empty();
  }
  /// `heroes` may contain null. Heroes that are busy in this context do not count. A hero can fulfil requirements of
  /// different types, such as fire and rank 3, but not two of the same type.
  bool HasMetRequirements(std::span<const std::shared_ptr<Character>> heroes, BusyContext busyContext) const;

  /// Returns a single line.
  std::string BuildHeroRegionCellRequirementsList() const;
  /// Returns one line per requirement.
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
