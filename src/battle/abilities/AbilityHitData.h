#pragma once

#include "battle/effects/FXDataBlocks.h"

namespace corvane {

/// What one hit, or the arrival of an effect, shows: which events of the attacker's animation mark launch and impact,
/// and what is seen there and between them.
struct AbilityHitData : Rule {
  std::string launchEventName;  ///< empty: nothing is launched
  std::int32_t launchEventCount = -1;
  std::string hitEventName = "hit";
  std::int32_t hitEventCount = -1;  ///< which time the event comes; -1: the number of the hit
  bool aoeEnabled = true;           ///< also for those whom the hit strikes beside its target
  Rules<FXBaseDataBlock> LaunchVFXData;
  Rules<FXBaseDataBlock> HitFXData;
  void Describe(Fields& f) override;

  /// What travels from launch to impact.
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
