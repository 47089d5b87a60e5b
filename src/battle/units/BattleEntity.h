#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "account/TeamType.h"
#include "account/items/InventoryItem.h"
#include "battle/Hooks.h"
#include "battle/effects/EffectType.h"
#include "battle/units/StatSums.h"
#include "gamedata/HeroData.h"
#include "protocol/equipment.h"

namespace corvane {

class Ability;
class AttackPacket;
class AttackRecord;
class CharacterAI;
class CombatEffect;
class EnhancementBonus;
class MissionInstance;
class Show;
class Team;
enum class AreaRestriction : std::int32_t;
enum class StageBeginPhase : std::int32_t;
struct CharacterActionInfo;
struct CharacterXML;

/// A part of a stat's value and where it comes from.
struct StatPart {
  enum class Source {
    Base,
    Artifact,
    HeroRank,
    StatAscension,
    CommanderSkill,
    EquipmentBonus,
    EnhancementBonus,
    PassiveAbility,
    CombatEffect
  };
  Source source;
  float value;  ///< it adds
  float mult;   ///< it adds to the multiplier of the whole
};

/// What fights: its stats, abilities and effects, and how it takes turns, blows and healing. `Character` is the one
/// kind. Rules only: what can be seen is told to the `Show` that comes with each call.
class BattleEntity : public InventoryItem {
 public:
  ~BattleEntity() override;

  // --- who it is ---
  std::string BaseXMLName;
  std::string XmlName() const;  ///< of the form it has now
  bool IsAscended = false;
  std::int32_t NaturalStars = 1;
  std::int32_t Stars = 0;
  std::int32_t Rank = 1;
  std::int64_t XP = 0;
  std::int64_t RankXP = 0;
  HeroType EntityType = HeroType::attack;
  std::string EntitySubType;  ///< its role
  ElementType Element = ElementType::Fire;
  FactionType Faction = FactionType::None;
  std::string Archetype;
  TeamType teamType = TeamType::Player;
  bool IsLeader = false;
  bool IsBoss = false;
  bool IsLocked = false;
  bool IsArtifactEquipped = false;
  bool CommanderSkillDisabled = false;
  std::int32_t serial = 0;  ///< its place in the line-up of a stage, which settles what else would be a draw
  std::string AIName;
  float VisualScale = 1;
  float ApproachMult = 1;
  /// How its model looks and behaves; null when there is no such definition.
  std::shared_ptr<const CharacterXML> xml;

  virtual std::int32_t Level() const = 0;
  static bool IsSameTeam(TeamType a, TeamType b);
  bool IsElement(std::string_view name, bool emptyOK) const;
  bool IsFaction(std::string_view name, bool emptyOK) const;
  bool IsRole(std::string_view name, bool emptyOK) const;
  std::string GetTelemetryContextString() const;

  // --- stats ---
  /// Everything counted in.
  float getStatValue(StatType stat) const;
  float getBaseValue(StatType stat, bool ignoreArtifactBonuses = false, bool ignoreHeroRank = false) const;
  void SetStatBaseValue(StatType stat, float value);
  /// From the hero's definition, stars, level and rank.
  void InitializeStats();
  /// Raises the base value itself, for good: in turn with other such buffs, or, when additive, by a part of what it was
  /// without them. To a stat that is a percentage, buffs taken in turn add their amount.
  void AddPassiveMod(StatType stat, float amount, bool isAdditive);
  /// Must be called when anything changes that gives to its stats: effects, equipment, abilities, ascensions.
  void StatsChanged() { sumsAreOld_ = true; }
  /// Where a value comes from, part by part. Their sum is the value before its floor.
  std::vector<StatPart> ExplainStat(StatType stat) const;
  float HP() const { return getStatValue(StatType::CurrentHP); }  ///< now; the most it can have is the stat `HP`
  void SetCurrentHP(float value);

  // --- abilities ---
  std::vector<std::shared_ptr<Ability>> Abilities;
  /// Those of the above that have passive effects, and what sets of equipment give.
  std::vector<std::shared_ptr<Ability>> PassiveAbilities;
  std::vector<std::string> ExternalAbilities;  ///< files of further ones
  std::vector<std::string> AbilityExclusions;  ///< AI names of those that it must not have
  std::vector<std::int32_t> AbilityUpgradeCount;
  void ReloadAbilities();
  std::int32_t UpgradesForAbilityByIndex(std::int32_t index) const;
  Ability* AbilityForIndexID(std::int32_t indexID) const;
  std::vector<std::shared_ptr<EnhancementBonus>> EnhancementBonuses;
  std::int32_t EnhancementBonusOfTypeCount(QxEquipment_SetType type) const;

  // --- effects; they belong to the battle's memory ---
  std::span<CombatEffect* const> Effects() const { return effects_; }
  /// Unless one that lies on it refuses. Whoever added an accepted effect starts it.
  bool addEffect(MissionInstance& mission, BattleEntity* attacker, CombatEffect& effect, Show& show,
                 AttackRecord* record);
  /// Without asking or telling anybody.
  void AppendEffect(CombatEffect& effect);
  void QueueAddEffect(CombatEffect& effect);  ///< with its next turn
  void EffectsDirty(MissionInstance& mission, Show& show);
  void ClearEffects(MissionInstance& mission, Show& show, bool allowBuffsToStay);
  bool hasEffectOfType(EffectType type) const { return held_.Has(type); }
  bool HasEffectOfAnyType(const EffectTypes& types) const { return held_.HasAnyOf(types); }
  CombatEffect* getEffectOfType(EffectType type) const;
  bool IsStunnedOrAsleep() const;
  bool HasANegativeEffect() const;
  bool HasAPositiveEffect() const;
  /// Whether any of its effects, or of its passives, answers.
  bool Answers(Hook hook) const { return effectHooks_.Has(hook) || passiveHooks_.Has(hook); }
  Hooks passiveHooks() const { return passiveHooks_; }

  /// Calls each of its effects that answers, those too that come meanwhile. Effects that end are taken off afterwards.
  template <class Visit>
  void ForEachEffect(Hook hook, MissionInstance& mission, Show& show, Visit&& visit) {
    if (!effectHooks_.Has(hook)) return;
    const EffectWalk walk(*this, mission, show);
    for (std::size_t i = 0; i < effects_.size(); ++i)
      if (HooksOf(*effects_[i]).Has(hook) && !visit(*effects_[i])) break;
  }

  // --- damage, healing and death ---
  bool Dead = false;
  bool allowResurrect = true;
  bool maxHPOnMissionBegin = true;
  std::vector<CombatEffect*> PostResurrectEffects;
  void CheckDamage(MissionInstance& mission, AttackPacket& packet, Show& show);
  void CheckFinalDamage(MissionInstance& mission, AttackPacket& packet, Show& show);
  float GetArmorDamageMod(float armorPenetration) const;
  /// `note` names the cause.
  void TakeDamage(MissionInstance& mission, AttackPacket& packet, Show& show, std::string_view note);
  float CheckHealing(MissionInstance& mission, float amount, Show& show);
  /// What it really got.
  std::int64_t HealDamageWithBattleReport(MissionInstance& mission, float heal, BattleEntity* healer,
                                          std::string_view note, Show& show, bool showVFX, bool crit);
  void CheckCharacterDied(MissionInstance& mission, BattleEntity& deceased, BattleEntity* killer, Show& show,
                          AttackRecord* record);
  void Resurrect(MissionInstance& mission, Show& show, AttackRecord* record);
  void Respawn(MissionInstance& mission, Show& show);
  bool isResurrectable() const { return allowResurrect; }

  // --- missions, stages and turns ---
  std::int32_t TurnsTaken = 0;
  std::int32_t ActionsTaken = 0;  ///< extra attacks too
  void MissionBegin(MissionInstance& mission, AreaRestriction area, const Team& team, Show& show);
  void StageBegin(MissionInstance& mission, int stage, AreaRestriction area, Show& show, StageBeginPhase phase);
  bool selfTurnBegin(MissionInstance& mission, const Team& team, Show& show);
  bool ActionAllowed(MissionInstance& mission, Show& show, CombatEffect** denier = nullptr);
  void TurnEnds(MissionInstance& mission, Show& show);
  void generalTurnTaken(MissionInstance& mission, Show& show);
  float CheckInit(MissionInstance& mission, float amount, Show& show);
  void AddInitiative(float amount);
  float CheckMod(float mod, float min, float max) const;

  // --- who plays it ---
  std::shared_ptr<CharacterAI> ai;  ///< its script, made with its definition; null without one
  std::shared_ptr<const CharacterActionInfo> CachedAction;

  /// For a battle, which may change it as it likes.
  virtual std::shared_ptr<BattleEntity> Clone() const = 0;

 protected:
  explicit BattleEntity(QxItem_InventoryType type);

  /// What growth, equipment and commander skills give.
  virtual void AddGrowthStats(StatPart::Source, StatSums&) const {}
  virtual float DefaultBase(StatType stat) const = 0;
  virtual void OnReloadAbilities() {}

  Hooks passiveHooks_;

 private:
  /// Holds the list still while its effects are called, and tidies up when the outermost walk ends.
  class EffectWalk {
   public:
    EffectWalk(BattleEntity& unit, MissionInstance& mission, Show& show);
    ~EffectWalk();

   private:
    BattleEntity& unit_;
    MissionInstance& mission_;
    Show& show_;
  };
  static Hooks HooksOf(const CombatEffect& effect);

  std::vector<CombatEffect*> effects_;
  std::vector<CombatEffect*> queuedEffects_;
  EffectTypes held_;
  Hooks effectHooks_;
  int walks_ = 0;
  bool isDirty_ = false;
  std::int32_t effectUpdates_ = 0;

  StatValues bases_;
  mutable StatSums sums_;
  mutable bool sumsAreOld_ = true;
};

}  // namespace corvane
