#include "battle/abilities/Ability.h"
#include "battle/effects/CombatEffect.h"
#include "battle/flow/BattleHost.h"
#include "battle/flow/BattleNumbers.h"
#include "battle/units/BattleEntity.h"
#include "battle/units/EnhancementBonus.h"
#include "battle/units/HeroTables.h"
#include "battle/units/StatCheck.h"
#include "foundation/Logger.h"
#include "foundation/NumberText.h"
#include "gamedata/FromGameData.h"

namespace corvane {
namespace {

constexpr StatPart::Source lastingSources[] = {StatPart::Source::StatAscension, StatPart::Source::CommanderSkill,
                                               StatPart::Source::EquipmentBonus, StatPart::Source::EnhancementBonus};
constexpr StatPart::Source battleSources[] = {StatPart::Source::PassiveAbility, StatPart::Source::CombatEffect};

void ReportOutOfSync(const BattleEntity& unit, StatType stat, const std::pair<float, StatSums::Sum>& kept,
                     const std::pair<float, StatSums::Sum>& now) {
  const auto value = [](const std::pair<float, StatSums::Sum>& of) {
    const auto& [base, sum] = of;
    return ToText((base + sum.add + sum.share * base) * (1 + sum.mult));
  };
  Logger::Error("stat value out of sync", Logger::LocalAndRemote,
                {{"statType", std::string(convertToString(stat, statTypeMembers))},
                 {"character", unit.XmlName()},
                 {"cachedValue", value(kept)},
                 {"currentValue", value(now)}});
}

}  // namespace

float BattleEntity::getStatValue(StatType stat) const {
  if (StatCheck::isOn && !sumsAreOld_) {
    const StatSums::Sum kept = sums_[stat];
    const float keptBase = fullBases_[stat];
    growthIsOld_ = true;
    PutStatsTogether();
    const StatSums::Sum& now = sums_[stat];
    if (keptBase != fullBases_[stat] || kept.add != now.add || kept.share != now.share || kept.mult != now.mult)
      ReportOutOfSync(*this, stat, {keptBase, kept}, {fullBases_[stat], now});
  }
  if (sumsAreOld_) PutStatsTogether();
  const float base = fullBases_[stat];
  const StatSums::Sum& sum = sums_[stat];
  float value = base + sum.add + sum.share * base;
  if (Answers(Hook::StatsAtRead))
    for (const auto source : battleSources) value += StatAtRead(source, stat);
  return std::max(std::min(base, tables_->floors[stat]), value * (1 + sum.mult));
}

float BattleEntity::getBaseValue(StatType stat, bool ignoreArtifactBonuses, bool ignoreHeroRank) const {
  const bool isPercentage = isStatPercentage(stat);
  float value = bases_[stat];
  float share = 0;
  for (const StatBuff& buff : buffs_) {
    if (buff.stat != stat) continue;
    if (buff.isAdditive)
      share += buff.amount;
    else
      value += isPercentage ? buff.amount : buff.amount * value;
  }
  value += share * bases_[stat];

  if (!ignoreArtifactBonuses && IsArtifactEquipped) {
    const float bonus = heroData_->artifactStatBonuses[stat];
    value = isPercentage ? value + bonus : value * (1 + bonus);
  }
  if (ignoreHeroRank || !tables_->ranksChangeStats) return value;
  if (stat == StatType::RankAdvantageDamage || stat == StatType::RankAdvantageDamageReduction)
    return static_cast<float>(Rank - 1) * tables_->rankDamageMod;
  const float mod = tables_->RankMods(NaturalStars, Rank)[stat];
  return isPercentage ? value + (mod - 1) : value * mod;
}

void BattleEntity::SetStatBaseValue(StatType stat, float value) {
  if (stat == StatType::Initiative && !BattleHost::Current().IsTutorialMission())
    value = std::min(value, FromGameData<BattleNumbers>()->speedBarMax);
  bases_[stat] = value;
  BaseChanged(stat);
}

void BattleEntity::InitializeStats() {
  for (const StatType stat : {StatType::Power, StatType::Armor, StatType::HP, StatType::PowerScore, StatType::Speed,
                              StatType::Crit, StatType::Amp, StatType::Dodge, StatType::AllDamage,
                              StatType::HealingReceivedBoost, StatType::HealingOutputBoost})
    SetStatBaseValue(stat, DefaultBase(stat));
}

void BattleEntity::AddPassiveMod(StatType stat, float amount, bool isAdditive) {
  buffs_.push_back({stat, amount, isAdditive});
  BaseChanged(stat);
}

void BattleEntity::BaseChanged(StatType stat) {
  fullBases_[stat] = getBaseValue(stat);
  if (!isStatPercentage(stat)) sumsAreOld_ = true;  // passives may add a fraction of it
}

void BattleEntity::SetCurrentHP(float value) {
  const float most = getStatValue(StatType::HP);
  const float now = std::max(0.0f, std::min(value, most));
  const float percent = most > 0 ? now / most : 0;
  SetStatBaseValue(StatType::CurrentHP, now);
  SetStatBaseValue(StatType::HPPercent, percent);
  SetStatBaseValue(StatType::HPPercentLost, 1 - percent);
}

void BattleEntity::AddStats(StatPart::Source source, StatSums& sums) const {
  if (source == StatPart::Source::CombatEffect) {
    for (const CombatEffect* effect : Effects())
      if (effect->hooks.Has(Hook::Stats)) effect->AddStats(sums);
  } else if (source == StatPart::Source::PassiveAbility) {
    if (!passiveHooks_.Has(Hook::Stats)) return;
    for (const auto& ability : PassiveAbilities)
      for (const PassiveUse& use : ability->passives)
        if (use.hooks.Has(Hook::Stats)) use->AddStats(use, sums);
  } else if (source == StatPart::Source::EnhancementBonus) {
    for (const auto& bonus : EnhancementBonuses) bonus->AddStats(sums);
  } else {
    AddGrowthStats(source, sums);
  }
}

float BattleEntity::StatAtRead(StatPart::Source source, StatType stat) const {
  // Stats of two units can depend on each other. The second read of the same stat therefore adds nothing.
  const std::uint64_t bit = std::uint64_t{1} << static_cast<unsigned>(stat);
  if (statsBeingRead_ & bit) return 0;
  statsBeingRead_ |= bit;
  float value = 0;
  if (source == StatPart::Source::CombatEffect) {
    for (const CombatEffect* effect : Effects())
      if (effect->hooks.Has(Hook::StatsAtRead)) value += effect->getStatMod(stat);
  } else {
    for (const auto& ability : PassiveAbilities)
      for (const PassiveUse& use : ability->passives)
        if (use.hooks.Has(Hook::StatsAtRead)) value += use->getStatMod(use, stat);
  }
  statsBeingRead_ &= ~bit;
  return value;
}

void BattleEntity::PutStatsTogether() const {
  if (growthIsOld_) {
    growth_ = {};
    for (const auto source : lastingSources) AddStats(source, growth_);
    for (const auto& [stat, name] : statTypeNames) fullBases_[stat] = getBaseValue(stat);
    growthIsOld_ = false;
  }
  sums_ = growth_;
  for (const auto source : battleSources) AddStats(source, sums_);
  sumsAreOld_ = false;
}

std::vector<StatPart> BattleEntity::ExplainStat(StatType stat) const {
  const float own = getBaseValue(stat, true, true);
  const float withArtifact = getBaseValue(stat, false, true);
  const float base = getBaseValue(stat);
  std::vector<StatPart> parts = {{StatPart::Source::Base, own, 0},
                                 {StatPart::Source::Artifact, withArtifact - own, 0},
                                 {StatPart::Source::HeroRank, base - withArtifact, 0}};
  const auto explain = [&](StatPart::Source source, float atRead) {
    StatSums sums;
    AddStats(source, sums);
    parts.push_back({source, sums[stat].add + sums[stat].share * base + atRead, sums[stat].mult});
  };
  for (const auto source : lastingSources) explain(source, 0);
  for (const auto source : battleSources) explain(source, StatAtRead(source, stat));
  return parts;
}

float BattleEntity::getStatDamage(StatType stat) const {
  const float base = getBaseValue(stat);
  float damage = 0;
  for (const CombatEffect* effect : Effects()) {
    StatSums sums;
    effect->AddStats(sums);
    damage += std::min(0.0f, sums[stat].add + sums[stat].share * base + effect->getStatMod(stat));
  }
  return damage;
}

}  // namespace corvane
