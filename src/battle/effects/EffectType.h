#pragma once

#include <algorithm>
#include <array>
#include <bitset>
#include <cstdint>
#include <string_view>
#include <utility>

namespace corvane {

/// All types of status effects. Definitions in JSON contain the numbers. Buffs, debuffs, neutral effects and markers
/// each have a range of a thousand numbers, but the content decides whether a type is good or bad for its carrier.
enum class EffectType : std::int32_t {
#define EFFECT_NUMBER(number, type, name) type = (number),
#define EFFECT(type, name) type,
#include "battle/effects/EffectTypes.inc"
#undef EFFECT_NUMBER
#undef EFFECT
};

/// Names in definitions, also the keys of combat_effects.
constexpr std::pair<EffectType, std::string_view> effectTypeNames[] = {
#define EFFECT_NUMBER(number, type, name) EFFECT(type, name)
#define EFFECT(type, name) {EffectType::type, name},
#include "battle/effects/EffectTypes.inc"
#undef EFFECT
};
constexpr const auto& XmlNames(EffectType) { return effectTypeNames; }

/// Names in recorded battles and logs.
constexpr std::pair<EffectType, std::string_view> effectTypeMembers[] = {
#define EFFECT(type, name) {EffectType::type, #type},
#include "battle/effects/EffectTypes.inc"
#undef EFFECT_NUMBER
#undef EFFECT
};

/// Maps each thousand of numbers to the slot of its first type. The last entry is the total.
constexpr auto effectTypeGroups = [] {
  std::array<std::size_t, 5> first{};
  for (const auto& [type, name] : effectTypeNames) {
    const auto number = static_cast<std::size_t>(type);
    first[number / 1000 + 1] = std::max(first[number / 1000 + 1], number % 1000 + 1);
  }
  for (std::size_t group = 1; group < first.size(); ++group) first[group] += first[group - 1];
  return first;
}();
/// The size of arrays with one entry per type.
constexpr std::size_t effectTypeSlots = effectTypeGroups.back();
constexpr std::size_t SlotOf(EffectType type) {
  const auto number = static_cast<std::size_t>(type);
  return effectTypeGroups[number / 1000] + number % 1000;
}

/// A set of effect types, such as those on a unit.
class EffectTypes {
 public:
  constexpr EffectTypes() = default;
  EffectTypes(std::initializer_list<EffectType> types) {
    for (const EffectType type : types) Add(type);
  }
  void Add(EffectType type) { bits_.set(SlotOf(type)); }
  bool Has(EffectType type) const { return bits_.test(SlotOf(type)); }
  bool HasAnyOf(const EffectTypes& types) const { return (bits_ & types.bits_).any(); }
  bool IsEmpty() const { return bits_.none(); }

 private:
  std::bitset<effectTypeSlots> bits_;
};

enum class EffectPolarity : std::int32_t { Positive, Negative, Neutral };

constexpr std::pair<EffectPolarity, std::string_view> effectPolarityNames[] = {{EffectPolarity::Positive, "Positive"},
                                                                               {EffectPolarity::Negative, "Negative"},
                                                                               {EffectPolarity::Neutral, "Neutral"}};

enum class DamageType : std::int32_t {
  Default,
  Bomb,
  DamageOverTime,
  PercHP,
  Reflect,
  Sleep,
  PhoenixArtifact,
  Plague,
  Dread,
  SleepPercHp
};

constexpr std::pair<DamageType, std::string_view> damageTypeNames[] = {
    {DamageType::Default, "default"},
    {DamageType::Bomb, "bomb"},
    {DamageType::DamageOverTime, "damageovertime"},
    {DamageType::PercHP, "perc_hp_damage"},
    {DamageType::Reflect, "reflect"},
    {DamageType::Sleep, "sleep"},
    {DamageType::PhoenixArtifact, "phoenix_artifact_damage"},
    {DamageType::Plague, "plague"},
    {DamageType::Dread, "dread"},
    {DamageType::SleepPercHp, "sleep_perc_hp_damage"}};
constexpr const auto& XmlNames(DamageType) { return damageTypeNames; }

}  // namespace corvane
