#pragma once

#include <array>
#include <string>
#include <vector>

#include "battle/effects/EffectType.h"

namespace corvane {

class GameData;

/// The attributes of an effect type. Fields have the names of their columns in combat_effects.
struct EffectTypeAttribute {
  EffectPolarity effectPolarity = EffectPolarity::Neutral;
  bool enabled = true;  ///< include it in the list of effects for players
  std::int32_t priority = 0;
  bool curseable = false;
  bool transferable = false;
  bool spreadable = false;
  bool purgeable = false;
  bool evadable = false;
  bool hasCritEffect = false;
  float critBonus = 0;
  std::string iconPath;  ///< empty if it has no icon
  std::string iconEffect;
  std::string nameStringID;
  std::string displayCategory;
  std::string descStringID;
};

/// The attributes of all types:   FromGameData<EffectTypeAttributes>()->Of(type)
class EffectTypeAttributes {
 public:
  explicit EffectTypeAttributes(const GameData& data);

  const EffectTypeAttribute& Of(EffectType type) const { return records_[SlotOf(type)]; }
  /// The effects in the list for players.
  const std::vector<EffectType>& allActiveEffects() const { return allActiveEffects_; }
  /// Errors in the table.
  const std::vector<std::string>& Faults() const { return faults_; }

 private:
  std::array<EffectTypeAttribute, effectTypeSlots> records_;
  std::vector<EffectType> allActiveEffects_;
  std::vector<std::string> faults_;
};

}  // namespace corvane
