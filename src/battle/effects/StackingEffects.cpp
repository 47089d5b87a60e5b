/*
 * Handles effects on a stat that the request names in its first text. Boosts and absolute
 * reductions build up in one instance: when the same effect arrives again, allowEffect of the
 * existing one takes over the amount, sets the newcomer's duration to 0 and marks the target's
 * effects dirty. StatSteal works as a pair instead, fixing its amount at construction and giving
 * the applier a StatStealBuff with the same amount and duration. If the stolen stat is HP, both
 * sides also adjust current health.
 */
#include "battle/effects/EffectKind.h"
#include "battle/flow/MissionInstance.h"
#include "battle/units/BattleEntity.h"
#include "foundation/Numbers.h"

namespace corvane {
namespace {

/// Changes the stat in its first text.
class NamedStatEffect : public CombatEffect {
 public:
  // An unknown name gives StatType::None instead of failing.
  explicit NamedStatEffect(const EffectMaking& making)
      : CombatEffect(making), stat_(NamedIn(statTypeNames, made.str1).value_or(StatType::None)) {}

 protected:
  std::string IconOfStat() const {
    // An empty icon stays empty, as a suffix alone would name a texture that does not exist.
    // Otherwise "base" becomes "base_power" for a stat that converts to "Power".
    const std::string icon = CombatEffect::getTextureSource();
    return icon.empty() ? icon : icon + '_' + LowerCase(convertToString(stat_, statTypeMembers));
  }
  StatType stat_;
};

/// A permanent boost that grows when it is applied again. The requested duration is the number of stacks, the second
/// number is their limit, and the second text is shown.
class CombatEffect_StatBoost final : public NamedStatEffect {
 public:
  explicit CombatEffect_StatBoost(const EffectMaking& making) : NamedStatEffect(making), stacks_(made.duration) {}
  void AddStats(StatSums& sums) const override {
    if (isDisenchanted()) return;
    // One type raises the factor and the other adds to the stat itself. A value_ of 0.05 with 3
    // stacks contributes 0.15 either way.
    StatSums::Sum& sum = sums[stat_];
    (type == EffectType::StatBoostByStacks ? sum.mult : sum.add) += Boost();
  }
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    if (!made.str2.IsEmpty()) show.StatText(*target, made.str2.Text(), Boost(), stat_);
  }
  bool allowEffect(MissionInstance& mission, CombatEffect& effect, Show& show) override {
    if (effect.type != type) return true;
    const auto& other = static_cast<const CombatEffect_StatBoost&>(effect);
    // Only effects with the same stat, value and shown text merge. Others are let in and exist
    // side by side, since stacks of different size could not be counted together.
    if (other.stat_ != stat_ || other.value_ != value_ || other.made.str2 != made.str2) return true;
    // The limit comes from the effect already in place: with a limit of 5, 3 stacks plus 4 give 5.
    stacks_ = std::min(TruncateToInt32(made.data2), stacks_ + other.stacks_);
    effect.duration = 0;
    target->EffectsDirty(mission, show);
    // Refuses the newcomer, because its stacks have just been counted here.
    return false;
  }
  // Cuts off fractions of a percent, so a boost of 0.009 shows no icon. Negative boosts show none
  // either.
  std::string getTextureSource() const override { return TruncateToInt32(Boost() * 100) < 1 ? "" : IconOfStat(); }
  std::string getBillboardValue() const override {
    // Rounds, so 0.126 is shown as 13%.
    const std::int32_t percent = RoundToInt32(Boost() * 100);
    return percent < 1 ? "" : std::to_string(percent) + '%';
  }

 private:
  float Boost() const { return value_ * static_cast<float>(stacks_); }
  // The constructor reads the duration as the number of stacks, so a copy has to receive the
  // current count there.
  void CopyValues(EffectRequest& copy, BattleEntity*&) const override { copy.duration = stacks_; }

  std::int32_t stacks_;
};

/// A permanent reduction that adds up when it is applied again for the same stat.
class CombatEffect_StatDamage_Absolute final : public NamedStatEffect {
 public:
  using NamedStatEffect::NamedStatEffect;
  void AddStats(StatSums& sums) const override {
    if (!isDisenchanted()) sums[stat_].add -= value_;
  }
  bool allowEffect(MissionInstance& mission, CombatEffect& effect, Show& show) override {
    if (effect.type != type) return true;
    const auto& other = static_cast<const CombatEffect_StatDamage_Absolute&>(effect);
    if (other.stat_ != stat_) return true;
    // Adds up without a limit: 50 followed by 30 takes 80 off the stat. Effects on different stats
    // stay separate.
    value_ += other.value_;
    effect.duration = 0;
    target->EffectsDirty(mission, show);
    return true;
  }

 private:
  // Passes on the accumulated sum, as the original request holds only the first amount.
  void CopyValues(EffectRequest& copy, BattleEntity*&) const override { copy.data1 = value_; }
};

/// Moves a fraction of its carrier's stat to the unit that applied it.
class CombatEffect_StatSteal final : public NamedStatEffect {
 public:
  explicit CombatEffect_StatSteal(const EffectMaking& making) : NamedStatEffect(making) {
    // The static string keeps its memory between calls, and assign replaces the previous key
    // before the stat name is appended.
    static std::string limit;
    limit.assign("maxStatSteal_percent_").append(made.str1.Text());
    // The applier's own stat caps the theft. For 0.2 of a target's 1000 and a limit of 0.1 on the
    // applier's 800, the result is 80 and not 200. The amount is stored, so later changes to
    // either unit do not alter it.
    stolen_ = std::min(target->getStatValue(stat_) * value_,
                       Applier().getStatValue(stat_) * EffectShare(making.mission, limit));
  }
  void AddStats(StatSums& sums) const override {
    if (duration >= 1) sums[stat_].add -= stolen_;
  }
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    // Without an attacker the carrier still loses the stat, but nobody gains it.
    if (attacker && duration >= 1)
      GiveEffect(mission, attacker, *attacker,
                 {.type = EffectType::StatStealBuff,
                  .duration = duration,
                  .data1 = stolen_,
                  .str1 = made.str1,
                  .forceCrit = critical},
                 show, record);
    if (stat_ != StatType::HP) return;
    target->SetCurrentHP(target->HP());  // the maximum may now be lower
    show.UpdateHP(*target);
  }
  void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged) override {
    CombatEffect::finish(mission, show, record, purged);
    if (stat_ != StatType::HP) return;
    target->SetCurrentHP(target->HP());  // the same health is now a smaller part of the maximum
    show.UpdateHP(*target);
  }
  std::string getTextureSource() const override { return IconOfStat(); }

 private:
  float stolen_;
};

class CombatEffect_StatStealBuff final : public NamedStatEffect {
 public:
  using NamedStatEffect::NamedStatEffect;
  void AddStats(StatSums& sums) const override {
    // Unlike the loss on the other side, this gain pauses while the effect is disenchanted.
    if (duration >= 1 && !isDisenchanted()) sums[stat_].add += value_;
  }
  void start(MissionInstance& mission, Show& show, AttackRecord* record) override {
    CombatEffect::start(mission, show, record);
    ChangeHealth(value_, show);
  }
  void finish(MissionInstance& mission, Show& show, AttackRecord* record, bool purged) override {
    CombatEffect::finish(mission, show, record, purged);
    ChangeHealth(0, show);  // the maximum may now be lower
  }
  std::string getTextureSource() const override { return IconOfStat(); }

 private:
  // A gain of 0 still matters, because it sets the current health again after the maximum has
  // changed.
  void ChangeHealth(float gain, Show& show) {
    if (stat_ != StatType::HP) return;
    target->SetCurrentHP(target->HP() + gain);
    show.UpdateHP(*target);
  }
};

// Gives one point per full 100 of the target's stat: 1250 scores 12 and 99 scores 0.
std::int32_t ScoreStatSteal(const EffectScoring& it) {
  const StatType stat = FindEnum(it.request.str1.Text(), statTypeNames).value_or(StatType::None);
  return TruncateToInt32(it.target.getStatValue(stat) / 100);
}

using enum EffectType;
// The duration is fixed here because StatBoost uses the requested one as its number of stacks.
constexpr EffectKind::Details lasting = {.traits = NeverCritical, .duration = 1000};
constexpr EffectKind stackingKinds[] = {
    Effect<CombatEffect_StatBoost>(StatBoostByStacks, nullptr, Copy::Texts, lasting),
    Effect<CombatEffect_StatBoost>(StatBoostByStacksAdditive, nullptr, Copy::Texts, lasting),
    Effect<CombatEffect_StatDamage_Absolute>(StatDamageAbsolute, nullptr, Copy::Texts, lasting),
    Effect<CombatEffect_StatSteal>(StatSteal, ScoreStatSteal, Copy::OfAttacker, {.traits = Stacks}),
    Effect<CombatEffect_StatStealBuff>(StatStealBuff, nullptr, Copy::Texts, {.traits = Stacks | AlwaysDisenchants})};

}  // namespace

constinit const EffectKinds stackingEffects = stackingKinds;

}  // namespace corvane
