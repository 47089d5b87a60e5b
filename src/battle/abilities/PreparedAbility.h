#pragma once

#include "battle/abilities/AbilityBaseDamagerMod.h"
#include "battle/abilities/AbilityUpgrade.h"
#include "battle/abilities/AbilityXML.h"
#include "battle/abilities/Targetting.h"

namespace corvane {

/// A definition as abilities use it: upgrades worked in, and what follows from its rules worked out once.
struct PreparedAbility : AbilityXML {
  /// The same one for all who have the ability with so many upgrades. `owner` is for reports.
  static std::shared_ptr<const PreparedAbility> Of(const std::shared_ptr<const AbilityXML>& xml,
                                                   std::int32_t upgradeCount, const BattleEntity& owner);
  PreparedAbility(const AbilityXML& xml, std::int32_t upgradeCount, const BattleEntity& owner);

  /// With the rules that another ability of the unit gives it.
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
  /// Whether one of its standard filters asks for the group.
  bool AimsAt(Targetting group) const { return aims_ >> static_cast<std::uint32_t>(group) & 1; }

  /// False when it has no standard damager.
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
