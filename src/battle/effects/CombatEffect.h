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

/// A status effect: base of all kinds. It is made by the factory, offered to its target's list (`addEffect`), started
/// when accepted, and then lives through its carrier's turns. It belongs to the battle's memory: off the list it can
/// still be read. That memory knows what each was made as, so nothing here needs a virtual destructor.
///
/// A kind overrides what it answers, and the unit asks only those that do. This base serves all that do nothing but lie
/// there, for other rules to see.
class CombatEffect {
 public:
  static constexpr std::int32_t INSTANT_DURATION = -1000;  ///< its whole work is done when it starts
  static constexpr std::int32_t FORCED_TURN_INITIATIVE = 10000;
  static constexpr std::int32_t FORCED_TURN_LOST_INITIATIVE = -10000;

  /// The kind for the request's type, critical when the attacker's luck or sets make it so. Throws ArgumentError for a
  /// type that is never made this way.
  static CombatEffect& factory(MissionInstance& mission, BattleEntity* attacker, BattleEntity& target,
                               const EffectRequest& request);
  /// What putting such an effect on the target is worth to the AI. Makes none.
  static std::int32_t evaluateTarget(const EffectRequest& request, const BattleEntity& attacker,
                                     const BattleEntity& target, const MissionInstance& mission);

  static EffectPolarity getEffectPolarity(EffectType type);
  /// The row of combat_effects. A type without one has a neutral record, which is reported when the data is checked.
  static const EffectTypeAttribute& AttributeOf(EffectType type);
  /// Reports what is missing or odd in the tables that effects are made from. Called once for new game data.
  static void CheckTables();
  static bool isVisualEffect(EffectType type);
  static bool canTargetDead(EffectType type) { return type == EffectType::Resurrect; }

  explicit CombatEffect(const EffectMaking& making);
  CombatEffect(const CombatEffect&) = delete;

  const EffectType type;
  const EffectRequest made;  ///< from which it was
  std::int32_t duration;     ///< turns of its carrier that are left; below 1 it has expired
  BattleEntity* const target;
  BattleEntity* attacker;  ///< null when the rules made it
  std::int32_t priority;   ///< in the list
  bool exclusive = true;   ///< takes the place of another of its type, or is refused by it
  bool tickAtFront = false;
  bool fresh = true;  ///< its carrier has not begun a turn since
  bool persistent = false;
  bool dispellable = true;
  bool critical;
  bool addToAttackRecord = true;
  bool caresAboutDisenchant;
  bool finished = false;
  Hooks hooks;  ///< what its kind answers

  /// A copy for another unit, with what is left of the duration. Null where the kind cannot be copied, which is
  /// reported.
  CombatEffect* clone(MissionInstance& mission, BattleEntity& newTarget) const;

  // --- its life ---
  virtual void start(MissionInstance& mission, Show& show, AttackRecord* record);
  virtual void tick(MissionInstance& mission, Show& show);
  virtual void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged);
  virtual void purgeEffect(MissionInstance& mission, BattleEntity* purger, AttackRecord* record, Show& show,
                           EffectType purgeType);

  // --- what it answers ---
  /// What it gives to its carrier's stats.
  virtual void AddStats(StatSums&) const {}
  /// The same for what follows another stat or unit: an amount, asked at each read.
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
  /// What the statistics of a battle count of it when it lands; false: nothing.
  virtual bool ReportBattleDetail_Effect(BattleDetail&) const { return false; }

  // --- how it is shown, and treated by others ---
  virtual std::string getTextureSource() const;
  virtual std::string getBillboardValue() const { return BillboardValue(duration); }
  /// The number on an icon; effects that last for long have none.
  static std::string BillboardValue(std::int32_t duration) { return duration > 49 ? "" : std::to_string(duration); }
  float getCritBonus() const;
  bool isCurseable() const;
  bool isEvadable() const;
  bool isPurgeable() const;
  bool isTransferable() const;
  bool isSpreadable() const;
  /// Who applied it has lost the memory of it.
  bool isDisenchanted() const;

 protected:
  /// 1, or what being critical multiplies its numbers by.
  float CritFactor() const { return critical ? 1 + getCritBonus() : 1; }
  /// Who applied it; of one that nobody did, its carrier.
  BattleEntity& Applier() const { return attacker ? *attacker : *target; }
  /// Takes itself off the list.
  void End(MissionInstance& mission, Show& show);
  void ReportPrevented(MissionInstance& mission, float damage, std::string_view note) const;
  /// Heals its carrier by what the other effects let through.
  void Regenerate(MissionInstance& mission, float amount, std::string_view note, Show& show);
  virtual void CopyValues(EffectRequest& /*copy*/, BattleEntity*& /*attacker*/) const {}

  /// Its main number: of the tables or of the request, as the table of kinds says.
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

/// A boost of a stat that lasts for the whole battle and that nothing takes away. Not started, as only bosses have it.
CombatEffect& MakeLeaderStatEffect(MissionInstance& mission, BattleEntity& unit, StatType stat, float amount);

}  // namespace corvane
