/*
 * Turns a complete equipment set into stat bonuses, a description and for some sets a passive
 * ability. The rules table says which stats a set raises and which text describes it, while the
 * amounts come from the game data through NumbersOf. The factory rejects sets without a rule, and
 * AddStats relies on that. The numbers are looked up on each call and not kept in the bonus.
 */
#include "battle/units/EnhancementBonus.h"

#include "battle/abilities/Ability.h"
#include "battle/units/BattleEntity.h"
#include "foundation/EnumTable.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

using Set = QxEquipment_SetType;

struct SetRule {
  Set set;
  std::array<StatType, 3> stats;  // stats raised by its three numbers
  // An empty string differs from null: it means that the set has no text at all.
  const char* description;        // null uses the text for sets with one stat
  bool givesAbility = false;
};
constexpr StatType none = StatType::None;
// FindRule takes the first match, so a set should appear once. Rules with an ability leave the
// third stat at none, because MakeAbility uses the third number for the passive.
constexpr SetRule rules[] = {
    {Set::power, {StatType::Power, none, none}, nullptr},
    {Set::armor, {StatType::Armor, none, none}, nullptr},
    {Set::hp, {StatType::HP, none, none}, nullptr},
    {Set::crit, {StatType::Crit, none, none}, nullptr},
    {Set::amp, {StatType::Amp, none, none}, nullptr},
    {Set::speed, {StatType::Speed, none, none}, nullptr},
    {Set::aim, {StatType::Aim, StatType::ArmorPenetration, none}, "equipment_set_desc_aim"},
    {Set::dodge, {StatType::Dodge, none, none}, "equipment_set_desc_block"},
    {Set::counter, {StatType::HP, StatType::Armor, none}, "equipment_set_desc_counter", true},
    {Set::vamp, {StatType::Lifesteal, StatType::HealingReceivedBoost, none}, "equipment_set_desc_vamp"},
    {Set::ancientaim, {StatType::Aim, StatType::ArmorPenetration, none}, "equipment_set_desc_aim"},
    {Set::ancientarmor, {StatType::Armor, none, none}, nullptr},
    {Set::ancienthp, {StatType::HP, none, none}, nullptr},
    {Set::ancientcrit, {StatType::Crit, none, none}, nullptr},
    {Set::ancientblock, {StatType::Dodge, none, none}, "equipment_set_desc_block"},
    {Set::ancientpower, {StatType::Power, none, none}, nullptr},
    {Set::heal, {StatType::HealingOutputBoost, StatType::HealingCritBonus, none}, "equipment_set_desc_heal"},
    {Set::salvo, {StatType::CritBonus, none, none}, "equipment_set_desc_salvo", true},
    {Set::supercrit, {StatType::Power, none, none}, "equipment_set_desc_supercrit"},
    {Set::criteffect, {StatType::Aim, StatType::Dodge, none}, "equipment_set_desc_criteffect"},
    {Set::guardian, {StatType::DamageReduction, StatType::Guardian, none}, "equipment_set_desc_guardian", true},
    {Set::bulwark, {StatType::HP, StatType::Dodge, none}, "equipment_set_desc_bulwark", true},
    {Set::garb, {StatType::Aim, none, none}, "equipment_set_desc_garb", true},
    {Set::ghostveil, {StatType::CritResist, StatType::Dodge, none}, "equipment_set_desc_ghostveil"},
    {Set::duskshroud, {StatType::HP, StatType::Armor, StatType::InitResist}, "equipment_set_desc_duskshroud"},
    {Set::none, {none, none, none}, ""},
};

const SetRule* FindRule(Set set) {
  const auto found = std::ranges::find(rules, set, &SetRule::set);
  return found == std::end(rules) ? nullptr : found;
}

/// Returns the numbers of the set in percent.
std::array<float, 3> NumbersOf(Set set) {
  const Row row = GameData::Current().equipmentSetData.Find(convertToString(set, QxEquipment_SetType_Names));
  // A set without a row gets three zeros, so its stats are still added but change nothing.
  if (!row) return {};
  return {row.GetOr("setBonusVar", 0.0f), row.GetOr("setBonusVar2", 0.0f), row.GetOr("setBonusVar3", 0.0f)};
}

std::shared_ptr<Ability> MakeAbility(Set set, BattleEntity& owner) {
  const auto xml =
      Definitions::Load<AbilityXML>("set_bonus_" + std::string(convertToString(set, QxEquipment_SetType_Names)));
  if (!xml) return nullptr;
  // The offset puts the index beyond the unit's own abilities: 4 abilities and 2 passives give
  // 106.
  const std::size_t index = owner.Abilities.size() + owner.PassiveAbilities.size() + 100;
  auto ability = std::make_shared<Ability>(xml, owner, 0, static_cast<std::int32_t>(index));
  // The third number becomes the proc of the first passive, turned from percent into a fraction:
  // 25 gives 0.25.
  if (!ability->passives.empty()) ability->passives.front().proc = NumbersOf(set)[2] / 100;
  return ability;
}

}  // namespace

std::shared_ptr<EnhancementBonus> EnhancementBonus::factory(Set set, BattleEntity& owner) {
  const SetRule* rule = FindRule(set);
  if (!rule) {
    Logger::Error("tried to factory a set bonus for " + std::to_string(static_cast<int>(set)) + " but didn't respond",
                  Logger::LocalAndRemote);
    return nullptr;
  }
  // The constructor is private, so make_shared could not call it.
  const std::shared_ptr<EnhancementBonus> bonus(new EnhancementBonus(set));
  // The passive stays null if the definition cannot be loaded, and the bonus then gives stats
  // only. Test it before use.
  if (rule->givesAbility) bonus->passive = MakeAbility(set, owner);
  return bonus;
}

void EnhancementBonus::AddStats(StatSums& sums) const {
  const auto numbers = NumbersOf(setType);
  // The pointer needs no check, since bonuses are created through factory(), which returns null
  // for a set without a rule, and setType is const.
  const SetRule& rule = *FindRule(setType);
  // Numbers and stats are paired by position and converted from percent, so 15 adds 0.15.
  // Positions holding none are left out.
  for (std::size_t i = 0; i < numbers.size(); ++i)
    if (rule.stats[i] != none) sums.AddPart(rule.stats[i], numbers[i] / 100);
}

std::string EnhancementBonus::DescriptionOf(Set set) {
  // Stands in for sets without a rule, so that a description can be made where factory() would
  // give null. It leads to the generic text with HP as the stat.
  static constexpr SetRule unknown{Set::Unknown, {StatType::HP, none, none}, nullptr};
  const SetRule* known = FindRule(set);
  const SetRule& rule = known ? *known : unknown;
  const auto [first, second, third] = NumbersOf(set);
  auto& texts = Services::Get<LocalizationService>();
  // A rule's own text receives all three numbers, still in percent, and may use as many as it
  // needs.
  if (rule.description)
    return *rule.description ? texts.GetLocalizedString(rule.description, {first, second, third}) : std::string();
  // The generic text names just one stat, so it suits only rules whose second and third stats are
  // none.
  const std::string stat = "statname_" + std::string(convertToString(rule.stats[0], statTypeMembers));
  return texts.GetLocalizedString("equipment_set_desc_genericstat", {first, texts.GetLocalizedString(stat)});
}

}  // namespace corvane
