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
class BattleEntity : public InventoryItem, public UnitTraits {
 public:
  ~BattleEntity() override;

  // --- who it is ---
  const std::string& XmlName() const;  ///< of the form it has now
  /// Its definition in the table of heroes.
  const HeroData& EntityData() const { return *heroData_; }
  std::int32_t serial = 0;  ///< its place in the line-up of a stage, which settles what else would be a draw
  /// How its model looks and behaves; null when there is no such definition.
  std::shared_ptr<const CharacterXML> xml;

  virtual std::int32_t Level() const = 0;
  virtual std::int32_t GetPowerScore() const = 0;
  virtual bool IsUsableInCombat() const = 0;  ///< false for those that are there to be fused
  bool IsAscendable() const { return !heroData_->ascendedXmlName.empty(); }
  bool CanBeAscended() const { return IsAscendable() && !IsAscended; }
  /// The name of its model and portrait.
  const std::string& Bundle() const { return IsAscended ? heroData_->bundleAscended : heroData_->bundle; }
  /// The content bundle that holds the model.
  std::string_view BundleParent() const { return std::string_view(Bundle()).substr(0, Bundle().find('_')); }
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
  /// Must be called when anything changes that gives to its stats in battle: effects and passives.
  void StatsChanged() { sumsAreOld_ = true; }
  /// The same for what lasts: rank, equipment, artifacts, ascensions and commander skills.
  void GrowthChanged() {
    growthIsOld_ = sumsAreOld_ = true;
    powerScore_.reset();
  }
  /// Where a value comes from, part by part. Their sum is the value before its floor.
  std::vector<StatPart> ExplainStat(StatType stat) const;
  /// What its effects take away from it; 0 or less.
  float getStatDamage(StatType stat) const;
  float HP() const { return getStatValue(StatType::CurrentHP); }  ///< now; the most it can have is the stat `HP`
  void SetCurrentHP(float value);

  // --- abilities ---
  std::vector<std::shared_ptr<Ability>> Abilities;
  /// Those of the above that have passive effects, and what sets of equipment give.
  std::vector<std::shared_ptr<Ability>> PassiveAbilities;
  void ReloadAbilities();
  /// Must be called when passive effects have come or gone.
  void PassivesChanged();
  std::int32_t UpgradesForAbilityByIndex(std::int32_t index) const;
  Ability* AbilityForIndexID(std::int32_t indexID) const;
  std::vector<std::shared_ptr<EnhancementBonus>> EnhancementBonuses;
  std::int32_t EnhancementBonusOfTypeCount(QxEquipment_SetType type) const;

  // --- effects; they belong to the battle's memory ---
  std::span<CombatEffect* const> Effects() const { return effects_.All(); }
  /// Unless one that lies on it refuses. Whoever added an accepted effect starts it.
  bool addEffect(MissionInstance& mission, BattleEntity* attacker, CombatEffect& effect, Show& show,
                 AttackRecord* record);
  /// Without asking or telling anybody.
  void AppendEffect(CombatEffect& effect);
  void QueueAddEffect(CombatEffect& effect);  ///< with its next turn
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
  /// Whether any of its effects, or of its passives, answers.
  bool Answers(Hook hook) const { return effects_.Answers(hook) || passiveHooks_.Has(hook); }
  Hooks passiveHooks() const { return passiveHooks_; }

  /// Calls each of its effects that answers, those too that come meanwhile, until one says false. Effects that end in
  /// the meantime are taken off afterwards.
  template <class Visit>
  void ForEachEffect(Hook hook, MissionInstance& mission, Show& show, Visit&& visit) {
    if (effects_.Answers(hook)) {
      EffectList::Walk walk(effects_);
      while (CombatEffect* effect = walk.Next(hook))
        if (!visit(*effect)) break;
    }
    UnlockEffects(mission, show);
  }
  /// Changes whenever what its effects show may have changed.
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
  /// Of a definition that there is.
  BattleEntity(std::string_view baseXMLName, const QxGukey& uniqueID);

  /// Takes the definition, and all that it decides, out of the game data of now.
  void ReadHeroData();
  /// The same for the definition of its model, which depends on its form.
  void ReloadXML();
  void ForgetEffects();
  const HeroTables& Tables() const { return *tables_; }

  /// What growth, equipment and commander skills give.
  virtual void AddGrowthStats(StatPart::Source source, StatSums& sums) const = 0;
  virtual float DefaultBase(StatType stat) const = 0;
  /// Adds what equipment gives; `nextIndex` is the place of its first ability.
  virtual void OnReloadAbilities(std::int32_t nextIndex) = 0;
  virtual void OnMissionBegin() {}
  Ability& AddAbility(std::shared_ptr<const AbilityXML> rules, std::int32_t index, std::int32_t upgradeCount);

  mutable std::optional<std::int32_t> powerScore_;  // until its growth changes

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
  bool hasNewEffects_ = false;  // or fewer, since they were shown
  bool hasAmnesia_ = false;
  std::int32_t effectUpdates_ = 0;

  struct StatBuff {
    StatType stat;
    float amount;
    bool isAdditive;
  };
  std::vector<StatBuff> buffs_;
  StatValues bases_;
  mutable StatValues fullBases_;  // with buffs, artifact and rank
  mutable StatSums growth_;
  mutable StatSums sums_;
  mutable bool growthIsOld_ = true;
  mutable bool sumsAreOld_ = true;
  mutable std::uint64_t statsBeingRead_ = 0;  // of those that follow others, a bit each
};

}  // namespace corvane
