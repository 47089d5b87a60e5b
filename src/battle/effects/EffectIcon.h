#pragma once

#include <string>

#include "battle/effects/EffectType.h"

namespace corvane {

class CombatEffect;
class JsonObject;

/// What is shown of an effect on a unit. Recorded battles hold it, and it outlives the effect.
struct EffectIcon {
  explicit EffectIcon(const CombatEffect& effect);
  /// Throws Error for what is no such icon.
  explicit EffectIcon(const JsonObject& stored);
  JsonObject ToJson() const;

  EffectType type;
  std::string icon;
  std::string iconValue;  ///< the number on it
  std::int32_t duration;
  bool critical;
};

}  // namespace corvane
