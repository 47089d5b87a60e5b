#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "account/items/InventoryItem.h"
#include "battle/units/EffectList.h"
#include "battle/units/StatSums.h"
#include "battle/units/UnitTraits.h"
#include "foundation/QxGukey.h"
#include "protocol/equipment.h"

namespace corvane {

class Ability;
class AttackPacket;
class AttackRecord;
class CharacterAI;
class CombatEffect;
class EnhancementBonus;
class HeroTables;
class MissionInstance;
class Show;
class GameData;
class Team;
enum class AreaRestriction : std::int32_t;
enum class StageBeginPhase : std::int32_t;
struct CharacterActionInfo;
struct AbilityXML;
struct CharacterXML;

/// A part of a stat's value with its source.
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
  float value;  ///< added to the value
  float mult;   ///< added to the factor for the whole value
};

/// A unit in a battle, with its stats, abilities and effects. It handles turns, damage and healing. `Character` is the
/// only derived class. Contains only rules: visible results are reported to the `Show` argument.
class BattleEntity : public InventoryItem, public UnitTraits {
 public:
  ~BattleEntity() override;

  // --- identity ---
  const std::string& XmlName() const;  ///< of its current form
  /// Its row in the table of heroes.
  const HeroData& EntityData() const { return *heroData_; }
  std::int32_t serial = 0;  ///< position in the line-up of a stage, used to break ties
  /// The definition of its model, or null if it is missing.
  std::shared_ptr<const CharacterXML> xml;

  virtual std::int32_t Level() const = 0;
  virtual std::int32_t GetPowerScore() const = 0;
  virtual bool IsUsableInCombat() const = 0;  ///< false for heroes that only exist for fusion
  bool IsAscendable() const { return !heroData_->ascendedXmlName.empty(); }
  bool CanBeAscended() const { return IsAscendable() && !IsAscended; }
  /// The name of its model and portrait.
  const std::string& Bundle() const { return IsAscended ? heroData_->bundleAscended : heroData_->bundle; }
  /// The content bundle with its model.
  std::string_view BundleParent() const { return std::string_view(Bundle()).substr(0, Bundle().find('_')); }
  static bool IsSameTeam(TeamType a, TeamType b);
  bool IsElement(std::string_view name, bool emptyOK) const;
  bool IsFaction(std::string_view name, bool emptyOK) const;
  bool IsRole(std::string_view name, bool emptyOK) const;
  std::string GetTelemetryContextString() const;

  // --- stats ---
  /// Includes all bonuses.
  float getStatValue(StatType stat) const;
  float getBaseValue(StatType stat, bool ignoreArtifactBonuses = false, bool ignoreHeroRank = false) const;
  void SetStatBaseValue(StatType stat, float value);
  /// Calculates the values that depend on definition, stars, level and rank.
  void InitializeStats();
  /// Permanently raises the base value. By default, buffs multiply one another. If additive, the buff is a fraction of
  /// the original value. For stats in percent, buffs are added.
  void AddPassiveMod(StatType stat, float amount, bool isAdditive);
  /// Must be called after changes of effects or passives that affect stats in battle.
  void StatsChanged() { sumsAreOld_ = true; }
  /// Must be called after changes of rank, equipment, artifacts, ascensions and commander skills.
  void GrowthChanged() {
    growthIsOld_ = sumsAreOld_ = true;
    powerScore_.reset();
  }
  /// Lists the parts of a value and their sources. Together they give the value before its minimum is applied.
  std::vector<StatPart> ExplainStat(StatType stat) const;
  /// The reduction by its effects. 0 or less.
  float getStatDamage(StatType stat) const;
  float HP() const { return getStatValue(StatType::CurrentHP); }  ///< current health; the maximum is the stat `HP`
  void SetCurrentHP(float value);

  // --- abilities ---
  std::vector<std::shared_ptr<Ability>> Abilities;
  /// Abilities with passive effects, and the abilities of equipment sets.
  std::vector<std::shared_ptr<Ability>> PassiveAbilities;
  void ReloadAbilities();
  /// Must be called after passive effects were added or removed.
  void PassivesChanged();
  std::int32_t UpgradesForAbilityByIndex(std::int32_t index) const;
  Ability* AbilityForIndexID(std::int32_t indexID) const;
  std::vector<std::shared_ptr<EnhancementBonus>> EnhancementBonuses;
  std::int32_t EnhancementBonusOfTypeCount(QxEquipment_SetType type) const;

  // --- effects; owned by the battle's memory ---
  std::span<CombatEffect* const> Effects() const { return effects_.All(); }
  /// Adds the effect unless another one on the unit blocks it. The caller must start accepted effects.
  bool addEffect(MissionInstance& mission, BattleEntity* attacker, CombatEffect& effect, Show& show,
                 AttackRecord* record);
  /// Adds the effect without checks and notifications.
  void AppendEffect(CombatEffect& effect);
  void QueueAddEffect(CombatEffect& effect);  ///< adds it at the next start or end of its turn
  void EffectsDirty(MissionInstance& mission, Show& show);
  void ClearEffects(MissionInstance& mission, Show& show, bool allowBuffsToStay);
  bool hasEffectOfType(EffectType type) const { return effects_.Has(type); }
  bool HasEffectOfAnyType(const EffectTypes& types) const { return effects_.HasAnyOf(types); }
  CombatEffect* getEffectOfType(EffectType type) const;
  bool IsStunnedOrAsleep() const;
  bool HasEffectOfPolarity(EffectPolarity polarity) const;
  bool HasANegativeEffect() const { return HasEffectOfPolarity(EffectPolarity::Negative); }
  bool HasAPositiveEffect() const { return HasEffectOfPolarity(EffectPolarity::Positive); }
  bool IsSilenced = false;
  /// True if any of its effects or passives implements the hook.
  bool Answers(Hook hook) const { return effects_.Answers(hook) || passiveHooks_.Has(hook); }
  Hooks passiveHooks() const { return passiveHooks_; }

  /// Calls the effects that implement the hook, including new ones, until one returns false. Effects that end during
  /// the loop are removed afterwards.
  template <class Visit>
  void ForEachEffect(Hook hook, MissionInstance& mission, Show& show, Visit&& visit) {
    if (effects_.Answers(hook)) {
      EffectList::Walk walk(effects_);
      while (CombatEffect* effect = walk.Next(hook))
        if (!visit(*effect)) break;
    }
    UnlockEffects(mission, show);
  }
  /// Changes whenever the display of its effects may have changed.
  std::uint32_t EffectsSig = 0;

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
  /// Returns the actual amount.
  std::int64_t HealDamageWithBattleReport(MissionInstance& mission, float heal, BattleEntity* healer,
                                          std::string_view note, Show& show, bool showVFX, bool crit);
  void CheckCharacterDied(MissionInstance& mission, BattleEntity& deceased, BattleEntity* killer, Show& show,
                          AttackRecord* record);
  void Resurrect(MissionInstance& mission, Show& show, AttackRecord* record);
  void Respawn(MissionInstance& mission, Show& show);
  bool isResurrectable() const { return allowResurrect; }

  // --- missions, stages and turns ---
  std::int32_t TurnsTaken = 0;
  std::int32_t ActionsTaken = 0;  ///< including extra attacks
  void MissionBegin(MissionInstance& mission, AreaRestriction area, const Team& team, Show& show);
  void StageBegin(MissionInstance& mission, int stage, AreaRestriction area, Show& show, StageBeginPhase phase);
  bool selfTurnBegin(MissionInstance& mission, const Team& team, Show& show);
  bool ActionAllowed(MissionInstance& mission, Show& show, CombatEffect** denier = nullptr);
  void TurnEnds(MissionInstance& mission, Show& show);
  void generalTurnTaken(MissionInstance& mission, Show& show);
  float CheckInit(MissionInstance& mission, float amount, Show& show);
  void AddInitiative(float amount);
  float CheckMod(float mod, float min, float max) const;

  // --- control ---
  std::shared_ptr<CharacterAI> ai;  ///< the script of its definition, or null
  std::shared_ptr<const CharacterActionInfo> CachedAction;

  /// Returns a copy for a battle, which can change it.
  virtual std::shared_ptr<BattleEntity> Clone() const = 0;

 protected:
  /// The definition must exist.
  BattleEntity(std::string_view baseXMLName, const QxGukey& uniqueID);

  /// Reads the definition and everything that depends on it from the current game data.
  void ReadHeroData();
  /// Reads the definition of its model, which depends on its form.
  void ReloadXML();
  void ForgetEffects();
  const HeroTables& Tables() const { return *tables_; }

  /// Adds the bonuses from growth, equipment and commander skills.
  virtual void AddGrowthStats(StatPart::Source source, StatSums& sums) const = 0;
  virtual float DefaultBase(StatType stat) const = 0;
  /// Adds the abilities of equipment. `nextIndex` is the position of the first one.
  virtual void OnReloadAbilities(std::int32_t nextIndex) = 0;
  virtual void OnMissionBegin() {}
  Ability& AddAbility(std::shared_ptr<const AbilityXML> rules, std::int32_t index, std::int32_t upgradeCount);

  mutable std::optional<std::int32_t> powerScore_;  // cleared when its growth changes

 private:
  void UnlockEffects(MissionInstance& mission, Show& show) {
    effects_.Unlock();
    if (isDirty_) EffectsDirty(mission, show);
  }
  void EffectsChanged(MissionInstance& mission);
  void AddQueuedEffects(MissionInstance& mission, Show& show, AttackRecord& record, bool isTurnBegin);
  void EndEffects();
  std::int64_t HealDamage(MissionInstance& mission, float heal, BattleEntity* healer, Show& show, bool showVFX,
                          bool crit);

  void BaseChanged(StatType stat);
  void AddStats(StatPart::Source source, StatSums& sums) const;
  float StatAtRead(StatPart::Source source, StatType stat) const;
  void PutStatsTogether() const;

  const HeroData* heroData_ = nullptr;
  std::shared_ptr<const GameData> heroDataShare_;
  std::shared_ptr<const HeroTables> tables_;

  EffectList effects_;
  std::vector<CombatEffect*> queuedEffects_;
  Hooks passiveHooks_;
  bool isDirty_ = false;        // effects have expired while the list was locked
  bool hasNewEffects_ = false;  // effects were added or removed since the last display
  bool hasAmnesia_ = false;
  std::int32_t effectUpdates_ = 0;

  struct StatBuff {
    StatType stat;
    float amount;
    bool isAdditive;
  };
  std::vector<StatBuff> buffs_;
  StatValues bases_;
  mutable StatValues fullBases_;  // including buffs, artifact and rank
  mutable StatSums growth_;
  mutable StatSums sums_;
  mutable bool growthIsOld_ = true;
  mutable bool sumsAreOld_ = true;
  mutable std::uint64_t statsBeingRead_ = 0;  // one bit for each stat that depends on others
};

}  // namespace corvane
