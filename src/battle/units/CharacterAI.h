#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace corvane {

class AttackRecord;
class BattleEntity;
class MissionInstance;
class Show;
struct CharacterAIState;
struct CharacterAIXML;
struct CharacterXML;

/// The state of an enemy's script. Each unit has its own.
class CharacterAI {
 public:
  /// Returns null if the definition has no script.
  static std::shared_ptr<CharacterAI> Of(const std::shared_ptr<const CharacterXML>& xml);
  explicit CharacterAI(std::shared_ptr<const CharacterAIXML> script);

  const CharacterAIState& currentState() const;
  std::int32_t turnsInThisState() const { return turnsInThisState_; }  ///< since it entered the state
  std::int32_t totalTurnsInThisState() const { return totalTurns_[state_]; }

  /// Counts the turn. Changes to another state if the condition of a transition is met.
  void turnBegin(const MissionInstance& mission, const BattleEntity& parent);
  void characterDied(MissionInstance& mission, BattleEntity& parent, const BattleEntity& deceased, Show& show);

 private:
  std::shared_ptr<const CharacterAIXML> script_;
  std::size_t state_ = 0;
  std::int32_t turnsInThisState_ = 0;
  std::vector<std::int32_t> totalTurns_;     // by state
  std::vector<std::int32_t> triggerCounts_;  // by trigger
};

}  // namespace corvane
