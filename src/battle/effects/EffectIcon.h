#pragma once

#include <string>

#include "battle/effects/EffectType.h"

namespace corvane {

class CombatEffect;
class JsonObject;

/// The icon of an effect on a unit. Recorded battles store it, and it may outlive the effect.
struct EffectIcon {
  explicit EffectIcon(const CombatEffect& effect);
  /// Throws Error for invalid data.
  explicit EffectIcon(const JsonObject& stored);
  JsonObject ToJson() const;

  EffectType type;
  std::string icon;
  std::string iconValue;  ///< number on the icon
  std::int32_t duration;
  bool critical;
};

}  // namespace corvane
