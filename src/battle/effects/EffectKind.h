#pragma once

#include <memory_resource>
#include <span>

#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectVisuals.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"

// Each kind of effect is a small class and a row of a table:
//
//   class CombatEffect_Marked final : public CombatEffect {
//     using CombatEffect::CombatEffect;
//     void checkDamage(MissionInstance&, AttackPacket& packet, Show&) override {
//       if (!IsTick(packet.damageType)) packet.actualDamageDealt *= 1 + value_;
//     }
//   };
//   constexpr EffectKind markKinds[] = {
//       Effect<CombatEffect_Marked>(EffectType::Marked, ScoreHarm, Copy::Values,
//                                   {.percent = "markDebuff_damagePerc", .traits = Scales})};
//
// An effect that only changes a stat is a row and no class.

namespace corvane {

class GameData;
struct EffectKind;

/// How a kind makes copies for other units.
enum class Copy : std::uint8_t {
  None,        ///< it cannot be copied
  Values,      ///< of nobody, with its numbers
  Texts,       ///< with its texts too
  OfHolder,    ///< as if its carrier had applied it
  OfAttacker,  ///< of who applied it
};

/// What holds for a kind unless its constructor says otherwise.
using EffectTraits = std::uint16_t;
constexpr EffectTraits Scales = 1 << 0;      ///< a critical one has a larger value
constexpr EffectTraits Stacks = 1 << 1;      ///< several of them lie side by side
constexpr EffectTraits TicksFirst = 1 << 2;  ///< it counts down when its carrier's turn begins, not when it ends
constexpr EffectTraits Persists = 1 << 3;
constexpr EffectTraits NeverCritical = 1 << 4;
constexpr EffectTraits AlwaysDisenchants = 1 << 5;
constexpr EffectTraits Lowers = 1 << 6;       ///< the tables hold the size of what it takes away
constexpr EffectTraits RightSigned = 1 << 7;  ///< the tables must give a buff a gain and a debuff a loss
constexpr EffectTraits FineVisual = 1 << 8;   ///< left out on slow devices

/// How its duration differs from the requested one.
constexpr std::int32_t asRequested = 1 << 30;
constexpr std::int32_t instant = CombatEffect::INSTANT_DURATION;

/// What the AI weighs when it thinks of putting an effect on a unit.
struct EffectScoring {
  const EffectKind& kind;
  const EffectRequest& request;
  const BattleEntity& attacker;
  const BattleEntity& target;
  const MissionInstance& mission;
};

struct EffectKind {
  struct Details {
    const char* percent = nullptr;  ///< its value's key in the effects table; without one it is the request's `data1`
    EffectTraits traits = 0;
    EffectVisual visual = EffectVisual::None;
    std::int32_t duration = asRequested;
    StatType stat = StatType::None;         ///< that it changes
    EffectType carried = EffectType::None;  ///< the type by which others know it, when that is another
  };

  EffectType type;
  CombatEffect& (*make)(const EffectMaking&);
  std::int32_t (*score)(const EffectScoring&);  ///< null: 0
  Copy copy;
  Details its;

  bool Is(EffectTraits trait) const { return its.traits & trait; }
  float Value(const GameData& data, const EffectRequest& request) const;
  /// Null for types that nothing makes.
  static const EffectKind* Of(EffectType type);
};

/// What a kind's constructor gets.
struct EffectMaking {
  const EffectKind& kind;
  MissionInstance& mission;
  BattleEntity* attacker;
  BattleEntity& target;
  const EffectRequest& request;
  bool critical;
};

BattleMemory& MemoryOf(MissionInstance& mission);

template <class T>
CombatEffect& MakeEffect(const EffectMaking& making) {
  T& effect = MemoryOf(making.mission).Make<T>(making);
  effect.hooks = EffectHooks<T>();
  return effect;
}

template <class T>
constexpr EffectKind Effect(EffectType type, std::int32_t (*score)(const EffectScoring&), Copy copy,
                            EffectKind::Details its = {}) {
  return {type, &MakeEffect<T>, score, copy, its};
}

/// The kinds of each subject.
using EffectKinds = std::span<const EffectKind>;
extern const EffectKinds statEffects, modifyingEffects, damagingEffects, bombEffects, deathEffects, healingEffects,
    controlEffects, immunityEffects, stackingEffects, auraEffects, protectiveEffects, guardEffects, extraActionEffects,
    resurrectionEffects, manipulatingEffects, turnBarEffects;

/// A share out of the effects table, which holds percent.
float EffectShare(const GameData& data, std::string_view key);
float EffectShare(const MissionInstance& mission, std::string_view key);

/// The member that the text names. There may be none, which is reported; an empty text is None.
template <class Names>
std::optional<EnumOf<Names>> NamedIn(const Names& names, EffectText text) {
  using Member = EnumOf<Names>;
  if (text.IsEmpty()) return Member::None;
  const auto found = FindEnum(text.Text(), names);
  if (!found) Logger::Error("No effect can concern '" + text.Text() + "'", Logger::LocalAndRemote);
  return found;
}

// --- scores that many kinds share ---
bool IsCursed(const BattleEntity& unit);
std::int32_t ScoreBuff(const EffectScoring& it);    ///< 10 unless a curse keeps it off
std::int32_t ScoreDebuff(const EffectScoring& it);  ///< 10 unless immunity keeps it off
std::int32_t ScoreHarm(const EffectScoring& it);    ///< nor is the unit invincible
std::int32_t ScoreRegeneration(const EffectScoring& it);
template <std::int32_t score>
std::int32_t Always(const EffectScoring&) {
  return score;
}

/// The settings of a text like "exclusive=false,color=red", each with its key and value.
template <class Use>
void ForEachSetting(EffectText text, Use&& use) {
  for (const std::string_view setting : Split(text.Text(), ',')) {
    const std::size_t end = std::min(setting.find('='), setting.size());
    use(setting.substr(0, end), setting.substr(std::min(end + 1, setting.size())));
  }
}

/// A few effects of a unit, which stay the same while its list changes.
class EffectPicks {
 public:
  template <class Test>
  EffectPicks(const BattleEntity& unit, Test&& test) {
    for (CombatEffect* effect : EffectsOf(unit))
      if (test(*effect)) picks_.push_back(effect);
  }
  /// One of those that are left, by chance. Null when none is.
  CombatEffect* Take();
  auto begin() const { return picks_.begin(); }
  auto end() const { return picks_.end(); }

 private:
  static std::span<CombatEffect* const> EffectsOf(const BattleEntity& unit);

  std::array<std::byte, 512> room_;
  std::pmr::monotonic_buffer_resource memory_{room_.data(), room_.size()};
  std::pmr::vector<CombatEffect*> picks_{&memory_};
};

/// Puts such an effect on the unit and starts it. Null when the unit does not accept it.
CombatEffect* GiveEffect(MissionInstance& mission, BattleEntity* attacker, BattleEntity& unit,
                         const EffectRequest& request, Show& show, AttackRecord* record);

/// What an effect does to a unit without a hit: only the unit's own effects and passives change it.
void DealDamage(MissionInstance& mission, BattleEntity& creator, BattleEntity& victim, DamageType type, float amount,
                std::string_view note, Show& show, BattleEntity* affector = nullptr);
/// Damage that comes of an effect at the beginning of turns.
bool IsTick(DamageType type);
/// Damage that is no hit.
bool IsIndirect(DamageType type);

}  // namespace corvane
