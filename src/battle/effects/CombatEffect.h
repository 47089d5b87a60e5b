#pragma once

#include "battle/BattleMemory.h"
#include "battle/Hooks.h"
#include "battle/effects/EffectText.h"
#include "battle/show/Show.h"
#include "battle/units/StatSums.h"

namespace corvane {

class AttackPacket;
class AttackRecord;
class BattleEntity;
class MissionInstance;
enum class StageBeginPhase : std::int32_t;
struct BattleDetail;
struct EffectMaking;
struct EffectTypeAttribute;

/// Base of all status effects. The factory creates an effect, `addEffect` offers it to its target, and `start` is
/// called if the target accepts it. Effects stay readable after they are removed, because the battle's memory owns
/// them. It knows their real types, so no virtual destructor is needed.
///
/// Each kind overrides the hooks it needs, and units call only those. Kinds without hooks use this class directly and
/// only exist for other rules to check.
class CombatEffect {
 public:
  static constexpr std::int32_t INSTANT_DURATION = -1000;  ///< for effects that do all their work in `start`
  static constexpr std::int32_t FORCED_TURN_INITIATIVE = 10000;
  static constexpr std::int32_t FORCED_TURN_LOST_INITIATIVE = -10000;

  /// Creates an effect of the requested type. It may be critical due to the attacker's luck or equipment sets. Throws
  /// ArgumentError for types that cannot be created this way.
  static CombatEffect& factory(MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
                               const EffectRequest& request);
  /// Returns the AI's score for applying the effect to the target, without creating it.
  static std::int32_t evaluateTarget(const EffectRequest& request, const BattleEntity& attacker,
                                     const BattleEntity& target, const MissionInstance& mission);

  static EffectPolarity getEffectPolarity(EffectType type);
  /// Returns the effect's row of combat_effects. Types without a row get neutral attributes and are reported when the
  /// data is checked.
  static const EffectTypeAttribute& AttributeOf(EffectType type);
  /// Reports errors in the tables of effects. Called once for new game data.
  static void CheckTables();
  static bool isVisualEffect(EffectType type);
  static bool canTargetDead(EffectType type) { return type == EffectType::Resurrect; }

  explicit CombatEffect(const EffectMaking& making);
  CombatEffect(const CombatEffect&) = delete;

  const EffectType type;
  const EffectRequest made;  ///< the request that created it
  std::int32_t duration;     ///< remaining turns of its carrier; below 1 it has expired
  BattleEntity* const target;
  BattleEntity* attacker;  ///< null if the rules of the battle created it
  std::int32_t priority;   ///< sort order in the list
  bool exclusive = true;   ///< only one effect of this type can be on a unit
  bool tickAtFront = false;
  bool fresh = true;  ///< true until its carrier's next turn starts
  bool persistent = false;
  bool dispellable = true;
  bool critical;
  bool addToAttackRecord = true;
  bool caresAboutDisenchant;
  bool finished = false;
  Hooks hooks;  ///< hooks that its kind implements

  /// Copies the effect to another unit with the remaining duration. Reports kinds that cannot be copied and returns
  /// null.
  CombatEffect* clone(MissionInstance& mission, BattleEntity& newTarget) const;

  // --- life cycle ---
  virtual void start(MissionInstance& mission, Show& show, AttackRecord* record);
  virtual void tick(MissionInstance& mission, Show& show);
  virtual void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged);
  virtual void purgeEffect(MissionInstance& mission, BattleEntity* purger, AttackRecord* record, Show& show,
                           EffectType purgeType);

  // --- hooks ---
  /// Adds to its carrier's stats.
  virtual void AddStats(StatSums&) const {}
  /// For changes that depend on another stat or unit. Called at each read, returns an amount.
  virtual float getStatMod(StatType) const { return 0; }
  virtual bool allowEffect(MissionInstance& mission, CombatEffect& effect, Show& show);
  virtual void stageBegin(MissionInstance&, int /*stage*/, Show&, StageBeginPhase) {}
  virtual void generalTurnTaken(MissionInstance&, Show&) {}
  virtual bool turnAllowed(MissionInstance&, Show&) { return true; }
  virtual float checkInit(MissionInstance&, float amount, Show&) { return amount; }
  virtual void checkDamage(MissionInstance&, AttackPacket&, Show&) {}
  virtual void checkFinalDamage(MissionInstance&, AttackPacket&, Show&) {}
  virtual void takeDamage(MissionInstance&, AttackPacket&, Show&) {}
  virtual float checkHealing(MissionInstance&, float amount, Show&) { return amount; }
  virtual void characterDied(MissionInstance&, BattleEntity& /*deceased*/, BattleEntity* /*killer*/, Show&) {}
  /// Describes the effect for the battle statistics. Returns false if it is not counted.
  virtual bool ReportBattleDetail_Effect(BattleDetail&) const { return false; }

  // --- display and properties ---
  virtual std::string getTextureSource() const;
  virtual std::string getBillboardValue() const { return BillboardValue(duration); }
  /// Returns the number on an icon. Effects with a very long duration show none.
  static std::string BillboardValue(std::int32_t duration) { return duration > 49 ? "" : std::to_string(duration); }
  float getCritBonus() const;
  bool isCurseable() const;
  bool isEvadable() const;
  bool isPurgeable() const;
  bool isTransferable() const;
  bool isSpreadable() const;
  /// True if it is suspended, because the unit that applied it has amnesia.
  bool isDisenchanted() const;

 protected:
  /// Returns the factor for critical effects, or 1.
  float CritFactor() const { return critical ? 1 + getCritBonus() : 1; }
  /// Returns the unit that applied it, or its carrier if there is none.
  BattleEntity& Applier() const { return attacker ? *attacker : *target; }
  /// Removes itself from the list.
  void End(MissionInstance& mission, Show& show);
  void ReportPrevented(MissionInstance& mission, float damage, std::string_view note) const;
  /// Heals its carrier. Other effects can reduce the amount.
  void Regenerate(MissionInstance& mission, float amount, std::string_view note, Show& show);
  virtual void CopyValues(EffectRequest& /*copy*/, BattleEntity*& /*attacker*/) const {}

  /// Its main number, from the tables or the request. The table of kinds defines which.
  float value_;
};

template <class T>
constexpr Hooks EffectHooks() {
  using Base = CombatEffect;
  return HookIf(&T::AddStats, &Base::AddStats, Hook::Stats) |
         HookIf(&T::getStatMod, &Base::getStatMod, Hook::StatsAtRead) |
         HookIf(&T::stageBegin, &Base::stageBegin, Hook::StageBegin) |
         HookIf(&T::generalTurnTaken, &Base::generalTurnTaken, Hook::GeneralTurnTaken) |
         HookIf(&T::turnAllowed, &Base::turnAllowed, Hook::TurnAllowed) |
         HookIf(&T::checkInit, &Base::checkInit, Hook::CheckInit) |
         HookIf(&T::checkDamage, &Base::checkDamage, Hook::CheckDamage) |
         HookIf(&T::checkFinalDamage, &Base::checkFinalDamage, Hook::CheckFinalDamage) |
         HookIf(&T::takeDamage, &Base::takeDamage, Hook::TakeDamage) |
         HookIf(&T::checkHealing, &Base::checkHealing, Hook::CheckHealing) |
         HookIf(&T::characterDied, &Base::characterDied, Hook::CharacterDied);
}

/// Creates a permanent stat boost for bosses that cannot be removed. The caller must start it.
CombatEffect& MakeLeaderStatEffect(MissionInstance& mission, BattleEntity& unit, StatType stat, float amount);

}  // namespace corvane
