#include "battle/abilities/Ability.h"

#include "account/Team.h"
#include "battle/abilities/AbilityActivationRestriction.h"
#include "battle/abilities/AbilitySecondaryEffect.h"
#include "battle/abilities/TargettingFilter.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/Character.h"

namespace corvane {

Ability::Ability(const std::shared_ptr<const AbilityXML>& xml, BattleEntity& owner, std::int32_t upgradeCount,
                 std::int32_t indexID)
    : Ability(PreparedAbility::Of(xml, upgradeCount, owner), owner, upgradeCount, indexID) {}

Ability::Ability(std::shared_ptr<const PreparedAbility> rules, BattleEntity& owner, std::int32_t upgradeCount,
                 std::int32_t indexID)
    : indexID(indexID),
      upgradeLevel(upgradeCount),
      initialCooldown(rules->initialCooldown),
      allowsCooldownMod(rules->allowsCooldownMod),
      unlockStars(rules->unlockStars),
      unlockLevel(rules->unlockLevel),
      leaderOnly(rules->leaderOnly),
      artifactOnly(rules->artifactOnly),
      crownOnly(rules->crownOnly),
      passive(rules->passive),
      rules_(std::move(rules)),
      parent_(&owner) {
  if (rules_->PassiveEffects) AddPassives(*rules_->PassiveEffects);
  if (!rules_->ExternalEffects) return;
  for (const AbilityExternalEffect& external : *rules_->ExternalEffects)
    for (const auto& other : owner.Abilities)
      if (std::ranges::count(external.abilityNames, other->aiName())) other->Extend(external);
}

void Ability::AddPassives(const Rules<AbilityPassiveEffect>& rules) {
  for (const auto& rule : rules) {
    PassiveUse use{.rule = rule.get(), .hooks = rule->Answers(), .ability = this, .owner = parent_, .proc = rule->proc};
    rule->Begin(use);
    passives.push_back(use);
  }
}

void Ability::Extend(const AbilityExternalEffect& external) {
  rules_ = std::make_shared<const PreparedAbility>(rules_->With(external));
  AddPassives(external.PassiveEffects);
}

template <class Visit>
void Ability::ForEachPassive(Hook hook, Visit&& visit) {
  for (std::size_t i = 0; i < passives.size(); ++i)
    if (passives[i].Answers(hook)) visit(passives[i]);
}

bool Ability::isUnlocked(std::int32_t targetStars, std::int32_t targetLevel) const {
  return AbilityActivationRestriction_Unlock::IsUnlocked(unlockStars, unlockLevel,
                                                         targetStars == -1 ? parent_->Stars : targetStars,
                                                         targetLevel == -1 ? parent_->Level() : targetLevel);
}

bool Ability::IsActiveWithRestrictions(AreaRestriction area, const Team* team) {
  return std::ranges::all_of(rules_->ActivateRestrictions, [&](const auto& restriction) {
    return restriction->canActivate(*this, *parent_, area, team);
  });
}

std::int32_t Ability::GetMaxUpgrades() const {
  const auto* hero = dynamic_cast<const Character*>(parent_);
  return hero ? hero->GetMaxAbilityUpgrades(indexID) : 0;
}

bool Ability::IsMaxUpgraded() const { return parent_->UpgradesForAbilityByIndex(indexID) >= GetMaxUpgrades(); }

void Ability::missionBegin(MissionInstance& mission, AreaRestriction area, const Team& team, Show& show) {
  uses = 0;
  active = IsActiveWithRestrictions(area, &team);
  if (active) ForEachPassive(Hook::MissionBegin, [&](PassiveUse& use) { use->missionBegin(use, mission, show); });
}

void Ability::stageBegin(MissionInstance& mission, int stage, Show& show, AttackRecord* record, StageBeginPhase phase) {
  if (!active) return;
  ForEachPassive(Hook::StageBegin, [&](PassiveUse& use) { use->stageBegin(use, mission, stage, show, record, phase); });
}

void Ability::selfTurnBegin(MissionInstance& mission, Show& show, AttackRecord* record) {
  if (!active) return;
  cooldownRemaining = std::max(cooldownRemaining - 1, 0);
  ForEachPassive(Hook::SelfTurnBegin, [&](PassiveUse& use) { use->selfTurnBegin(use, mission, show, record); });
}

void Ability::filterTargets(std::vector<BattleEntity*>& possibles, MissionInstance&, bool isAI) const {
  for (const auto& filter : *rules_->TargettingRestrictions) filter->filterTargets(possibles, *parent_, isAI);
}

std::vector<BattleEntity*> Ability::TargetsForPlayer(MissionInstance& mission) const {
  std::vector<BattleEntity*> units = mission.allCharacters;
  if (!rules_->ignoresStealth) TargettingFilter_RemoveStealthedEnemies().filterTargets(units, *parent_, false);
  if (!rules_->ignoresTaunt) TargettingFilter_EnemiesTaunting().filterTargets(units, *parent_, false);
  filterTargets(units, mission, false);
  std::erase_if(units, [](const BattleEntity* unit) { return unit->hasEffectOfType(EffectType::Immutable); });
  return units;
}

bool Ability::AimsAtAny(std::span<const Targetting> groups) const {
  return std::ranges::any_of(groups, [this](Targetting group) { return rules_->AimsAt(group); });
}

bool Ability::canHitEnemies() const {
  constexpr Targetting withEnemies[] = {Targetting::All,
                                        Targetting::AllNotMe,
                                        Targetting::Enemy,
                                        Targetting::EnemyTeam,
                                        Targetting::Target,
                                        Targetting::TargetTeam,
                                        Targetting::TargetTeamNotTarget};
  return AimsAtAny(withEnemies);
}

std::int32_t Ability::evaluateTarget(MissionInstance& mission, BattleEntity& target) {
  std::int32_t score = 0;
  const auto add = [&](const Rules<AbilitySecondaryEffect>& effects) {
    for (const auto& effect : effects)
      if (!effect->noAIWeight) score += effect->evaluateTargetFull(*parent_, target, mission);
  };
  if (const AbilityBaseDamager* damager = rules_->damager()) {
    const bool isInvincible = target.hasEffectOfType(EffectType::Invincibility);
    score = isInvincible ? 0 : 30;
    if (damager->aoe >= 1) {
      const auto living = std::ranges::count_if(mission.getTeam(target.teamType)->getAllEntities(),
                                                [](const auto& unit) { return unit->HP() > 0; });
      score += living >= 3 ? 30 : living == 2 ? 15 : -15;
    }
    add(rules_->HitEffects);
  }
  add(rules_->SecondaryEffects);
  return score;
}

float Ability::EstimatedHealthPerc(MissionInstance& mission, BattleEntity& attacker, BattleEntity& target) {
  const AbilityBaseDamager* damager = rules_->damager();
  const float most = target.getStatValue(StatType::HP);
  if (!damager || most <= 0) return -1;
  AttackPacket& packet = mission.GetOrCreatePacket(attacker, &target, attacker.Element, attacker.Faction, this);
  damager->apply(attacker, target, packet);
  const float power = packet.initialPower;
  mission.ReleasePacketToPool(packet);
  return power > 0 ? std::max((target.HP() - power) / most, 0.0f) : -1;
}

}  // namespace corvane
