#pragma once

#include "battle/abilities/AbilityBaseDamagerMod.h"
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/abilities/AbilityXML.h"
#include "battle/abilities/Targetting.h"

namespace corvane {

/// An ability's definition with its upgrades, and values calculated from its rules.
struct PreparedAbility : AbilityXML {
  /// Returns a shared object for all units with the same upgrades. `owner` is for error reports.
  static std::shared_ptr<const PreparedAbility> Of(const std::shared_ptr<const AbilityXML>& xml,
                                                   std::int32_t upgradeCount, const BattleEntity& owner);
  PreparedAbility(const AbilityXML& xml, std::int32_t upgradeCount, const BattleEntity& owner);

  /// Adds rules from another ability of the unit.
  PreparedAbility With(const AbilityExternalEffect& external) const;

  std::int32_t initialCooldown;
  bool allowsCooldownMod;
  std::int32_t unlockStars = 1;
  std::int32_t unlockLevel = 1;
  bool leaderOnly = false;
  bool artifactOnly;
  bool crownOnly = false;
  bool passive;
  bool ignoresStealth = false;
  bool ignoresTaunt = false;

  const AbilityBaseDamager* damager() const { return BaseDamager.empty() ? nullptr : BaseDamager.front().get(); }
  /// True if one of its standard filters uses the group.
  bool AimsAt(Targetting group) const { return aims_ >> static_cast<std::uint32_t>(group) & 1; }

  /// Returns false if it has no standard damager.
  template <class Change>
  bool ChangeDamager(Change&& change) {
    const auto* damager = dynamic_cast<const AbilityBaseDamager_Standard*>(this->damager());
    if (!damager) return false;
    const auto changed = std::make_shared<AbilityBaseDamager_Standard>(*damager);
    change(*changed);
    BaseDamager.front() = changed;
    return true;
  }

 private:
  void ReadRestrictions();
  void ReadFilters(const std::string& owner);
  void Upgrade(std::int32_t upgradeCount, const std::string& owner);

  std::uint32_t aims_ = 0;
};

}  // namespace corvane
