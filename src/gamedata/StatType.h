/*
 * Defines the stats, two tables that name them and a container with one number for each. The
 * numeric values of the enum carry meaning: StatValues uses them as indices and isStatPercentage
 * compares them. A new stat therefore needs a fitting position in the enum and an entry in both
 * name tables.
 */
#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <utility>

namespace corvane {

// Values run from 0 without gaps, so each can serve as an array index. Inserting a stat shifts the
// numbers of all that follow it.
enum class StatType : std::int32_t {
  Power,
  Armor,
  HP,
  // The last of the leading stats in points. Another one of that kind belongs before Dodge, or
  // isStatPercentage would report it as a percentage.
  Speed,
  // The percentages start here, at number 4: isStatPercentage tests for this value or a higher
  // one.
  Dodge,
  Aim,
  Crit,
  Amp,
  CritResist,
  CounterAttack,
  // Definitions and table columns call this glance_chance, so a search for the member's name won't
  // find it there.
  WeakHitChance,
  // Appears as vamp in definitions and columns.
  Lifesteal,
  ArmorPenetration,
  Reflection,
  HealingReceivedBoost,
  HealingOutputBoost,
  CritBonus,
  HealingCritBonus,
  SuperCritChance,
  Guardian,
  CritEffectChance,
  // Appears as init_drain_resist in definitions and columns.
  InitResist,
  CurrentHP,
  HPPercent,
  HPPercentLost,
  DamageTaken,
  Initiative,
  Stealth,
  AttackOrder,
  // Counted in points although it stands among the percentages, so isStatPercentage excludes it by
  // name. Any further exception needs the same treatment.
  PowerScore,
  AllDamage,
  DamageReduction,
  ElementalAdvantageDamage,
  ElementalDisadvantageDamage,
  RankAdvantageDamage,
  RankAdvantageDamageReduction,
  DamageLimit,
  // Has names and a slot of its own like the others. Being last, at number 37, it sets the highest
  // index that StatValues must hold.
  None
};

/// Names in definitions and table columns.
constexpr std::pair<StatType, std::string_view> statTypeNames[] = {
    {StatType::Power, "power"},
    {StatType::Armor, "armor"},
    {StatType::HP, "hp"},
    {StatType::Speed, "speed"},
    {StatType::Dodge, "dodge"},
    {StatType::Aim, "aim"},
    {StatType::Crit, "crit"},
    {StatType::Amp, "amp"},
    {StatType::CritResist, "critresist"},
    {StatType::CounterAttack, "counterattack"},
    {StatType::WeakHitChance, "glance_chance"},
    {StatType::Lifesteal, "vamp"},
    {StatType::ArmorPenetration, "armor_penetration"},
    {StatType::Reflection, "reflection"},
    {StatType::HealingReceivedBoost, "healing_received"},
    {StatType::HealingOutputBoost, "healing_output"},
    {StatType::CritBonus, "crit_bonus"},
    {StatType::HealingCritBonus, "healing_crit_bonus"},
    {StatType::SuperCritChance, "super_crit_chance"},
    {StatType::Guardian, "guardian"},
    {StatType::CritEffectChance, "crit_effect_chance"},
    {StatType::InitResist, "init_drain_resist"},
    {StatType::CurrentHP, "currenthp"},
    {StatType::HPPercent, "hppercent"},
    {StatType::HPPercentLost, "hppercentlost"},
    {StatType::DamageTaken, "damagetaken"},
    {StatType::Initiative, "initiative"},
    {StatType::Stealth, "stealth"},
    {StatType::AttackOrder, "attackorder"},
    {StatType::PowerScore, "powerScore"},
    {StatType::AllDamage, "alldamage"},
    {StatType::DamageReduction, "damage_reduction"},
    {StatType::ElementalAdvantageDamage, "elemental_advantage_damage"},
    {StatType::ElementalDisadvantageDamage, "elemental_disadvantage_damage"},
    {StatType::RankAdvantageDamage, "rank_advantage_damage"},
    {StatType::RankAdvantageDamageReduction, "rank_advantage_damage_reduction"},
    {StatType::DamageLimit, "damage_limit"},
    {StatType::None, "none"}};
// The argument's value is ignored. Its type alone selects this overload, which lets generic code
// find the right name table for an enum. Returning a reference to the array keeps its length known
// at compile time.
constexpr const auto& XmlNames(StatType) { return statTypeNames; }

/// Names in floors and text keys.
constexpr std::pair<StatType, std::string_view> statTypeMembers[] = {
    {StatType::Power, "Power"},
    {StatType::Armor, "Armor"},
    {StatType::HP, "HP"},
    {StatType::Speed, "Speed"},
    {StatType::Dodge, "Dodge"},
    {StatType::Aim, "Aim"},
    {StatType::Crit, "Crit"},
    {StatType::Amp, "Amp"},
    {StatType::CritResist, "CritResist"},
    {StatType::CounterAttack, "CounterAttack"},
    {StatType::WeakHitChance, "WeakHitChance"},
    {StatType::Lifesteal, "Lifesteal"},
    {StatType::ArmorPenetration, "ArmorPenetration"},
    {StatType::Reflection, "Reflection"},
    {StatType::HealingReceivedBoost, "HealingReceivedBoost"},
    {StatType::HealingOutputBoost, "HealingOutputBoost"},
    {StatType::CritBonus, "CritBonus"},
    {StatType::HealingCritBonus, "HealingCritBonus"},
    {StatType::SuperCritChance, "SuperCritChance"},
    {StatType::Guardian, "Guardian"},
    {StatType::CritEffectChance, "CritEffectChance"},
    {StatType::InitResist, "InitResist"},
    {StatType::CurrentHP, "CurrentHP"},
    {StatType::HPPercent, "HPPercent"},
    {StatType::HPPercentLost, "HPPercentLost"},
    {StatType::DamageTaken, "DamageTaken"},
    {StatType::Initiative, "Initiative"},
    {StatType::Stealth, "Stealth"},
    {StatType::AttackOrder, "AttackOrder"},
    {StatType::PowerScore, "PowerScore"},
    {StatType::AllDamage, "AllDamage"},
    {StatType::DamageReduction, "DamageReduction"},
    {StatType::ElementalAdvantageDamage, "ElementalAdvantageDamage"},
    {StatType::ElementalDisadvantageDamage, "ElementalDisadvantageDamage"},
    {StatType::RankAdvantageDamage, "RankAdvantageDamage"},
    {StatType::RankAdvantageDamageReduction, "RankAdvantageDamageReduction"},
    {StatType::DamageLimit, "DamageLimit"},
    {StatType::None, "None"}};

/// True for stats in percent, false for stats in points.
constexpr bool isStatPercentage(StatType stat) { return stat >= StatType::Dodge && stat != StatType::PowerScore; }

/// One number for each stat.
class StatValues {
 public:
  // Every stat starts with the same number, so StatValues(1) holds 1 throughout. The constructor
  // is explicit so that a plain float doesn't silently turn into a whole set.
  explicit constexpr StatValues(float value = 0) { values_.fill(value); }
  // The index is not checked, so the stat must be one of the enum's members and not a number cast
  // from elsewhere.
  constexpr float& operator[](StatType stat) { return values_[static_cast<std::size_t>(stat)]; }
  // Constant sets return a copy of the number instead of a reference.
  constexpr float operator[](StatType stat) const { return values_[static_cast<std::size_t>(stat)]; }

 private:
  // The length comes from the name table: 38 entries including None give the indices 0 to 37. If a
  // stat were missing from that table, the last one would fall outside the array.
  std::array<float, std::size(statTypeNames)> values_;
};

}  // namespace corvane
