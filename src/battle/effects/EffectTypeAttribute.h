#pragma once

#include <array>
#include <string>
#include <vector>

#include "battle/effects/EffectType.h"

namespace corvane {

class GameData;

/// What the content says of a type of effect; fields are called as the columns of combat_effects.
struct EffectTypeAttribute {
  EffectPolarity effectPolarity = EffectPolarity::Neutral;
  bool enabled = true;  ///< listed among the effects that are explained to players
  std::int32_t priority = 0;
  bool curseable = false;
  bool transferable = false;
  bool spreadable = false;
  bool purgeable = false;
  bool evadable = false;
  bool hasCritEffect = false;
  float critBonus = 0;
  std::string iconPath;  ///< empty: it is not shown
  std::string iconEffect;
  std::string nameStringID;
  std::string displayCategory;
  std::string descStringID;
};

/// The records of all types:   FromGameData<EffectTypeAttributes>()->Of(type)
class EffectTypeAttributes {
 public:
  explicit EffectTypeAttributes(const GameData& data);

  const EffectTypeAttribute& Of(EffectType type) const { return records_[SlotOf(type)]; }
  /// Those that are explained to players.
  const std::vector<EffectType>& allActiveEffects() const { return allActiveEffects_; }
  /// What is wrong with the table.
  const std::vector<std::string>& Faults() const { return faults_; }

 private:
  std::array<EffectTypeAttribute, effectTypeSlots> records_;
  std::vector<EffectType> allActiveEffects_;
  std::vector<std::string> faults_;
};

}  // namespace corvane
