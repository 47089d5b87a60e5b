#pragma once

#include "battle/effects/FXDataBlocks.h"

namespace corvane {

/// The visuals of a hit or effect: which events of the attacker's animation trigger launch and impact, and what is
/// shown then and in between.
struct AbilityHitData : Rule {
  std::string launchEventName;  ///< empty: nothing is launched
  std::int32_t launchEventCount = -1;
  std::string hitEventName = "hit";
  std::int32_t hitEventCount = -1;  ///< which occurrence of the event to use; -1 uses the number of the hit
  bool aoeEnabled = true;           ///< whether other affected units show the effects, too
  Rules<FXBaseDataBlock> LaunchVFXData;
  Rules<FXBaseDataBlock> HitFXData;
  void Describe(Fields& f) override;

  /// Returns the projectiles between launch and impact.
  virtual std::span<const std::shared_ptr<const FXBaseDataBlock>> Flying() const { return {}; }
};
extern const Kinds<AbilityHitData> hitDataKinds;

struct AbilityHitData_AOE final : AbilityHitData {};
struct AbilityHitData_Melee final : AbilityHitData {};

struct AbilityHitData_Beam final : AbilityHitData {
  float hitEventOffset = 0.3f;
  Rules<FXBaseDataBlock> BeamVFXData;
  void Describe(Fields& f) override;
  std::span<const std::shared_ptr<const FXBaseDataBlock>> Flying() const override { return BeamVFXData; }
};

struct AbilityHitData_Projectile final : AbilityHitData {
  std::string vfxTarget = "target";
  Rules<FXBaseDataBlock> ProjectileVFXData;
  void Describe(Fields& f) override;
  std::span<const std::shared_ptr<const FXBaseDataBlock>> Flying() const override { return ProjectileVFXData; }
};

}  // namespace corvane
