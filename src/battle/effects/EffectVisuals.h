#pragma once

#include "battle/effects/FXDataBlocks.h"

namespace corvane {

class BattleEntity;
class Show;

/// Visuals shared by many effects.
enum class EffectVisual : std::uint8_t {
  None,
  GenericBuff,
  AttackBuff,
  BasicHeal,
  Bomb,
  BubbleShield,
  Confuse,
  Marked,
  Provoke,
  QuickHeal,
  Respawn,
  Shield,
  ShieldDebuff,
  Sleep,
  SmallExplosion,
  Stun,
  Taunt,
  VertLines
};

/// The path of effect visuals.
constexpr std::string_view DEFAULT_STATUS_VFX_PATH = "vfx\\vfx_status\\prefabs\\";

const VFXDataBlock& VisualOf(EffectVisual visual);
void ShowVisual(Show& show, const BattleEntity& unit, EffectVisual visual);

}  // namespace corvane
