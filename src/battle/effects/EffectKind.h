#pragma once

#include <memory_resource>
#include <span>

#include "battle/effects/CombatEffect.h"
#include "battle/effects/EffectVisuals.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"

// Each kind of effect is a small class with a row in a table:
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
// Effects that only change a stat need a row but no class.

namespace corvane {

class GameData;
struct EffectKind;

/// How to copy an effect to another unit.
enum class Copy : std::uint8_t {
  None,        ///< cannot be copied
  Values,      ///< with its numbers, without an attacker
  Texts,       ///< like Values, and with its texts
  OfHolder,    ///< as if its carrier had applied it
  OfAttacker,  ///< applied by the same unit
};

/// Defaults of a kind, which its constructor can change.
using EffectTraits = std::uint16_t;
constexpr EffectTraits Scales = 1 << 0;      ///< critical effects have a larger value
constexpr EffectTraits Stacks = 1 << 1;      ///< a unit can have several of them
constexpr EffectTraits TicksFirst = 1 << 2;  ///< counts down at the start of its carrier's turn instead of the end
constexpr EffectTraits Persists = 1 << 3;
constexpr EffectTraits NeverCritical = 1 << 4;
constexpr EffectTraits AlwaysDisenchants = 1 << 5;
constexpr EffectTraits Lowers = 1 << 6;       ///< the value in the tables is subtracted
constexpr EffectTraits RightSigned = 1 << 7;  ///< checks that buffs have positive and debuffs negative values
constexpr EffectTraits FineVisual = 1 << 8;   ///< not shown on slow devices

/// Special durations.
constexpr std::int32_t asRequested = 1 << 30;
constexpr std::int32_t instant = CombatEffect::INSTANT_DURATION;

/// Input for the AI's score of an effect.
struct EffectScoring {
  const EffectKind& kind;
  const EffectRequest& request;
  const BattleEntity& attacker;
  const BattleEntity& target;
  const MissionInstance& mission;
};

struct EffectKind {
  struct Details {
    /// Key of its value in the effects table. Without it, the value is `data1` of the request.
    const char* percent = nullptr;
    EffectTraits traits = 0;
    EffectVisual visual = EffectVisual::None;
    std::int32_t duration = asRequested;
    StatType stat = StatType::None;         ///< the stat it changes
    EffectType carried = EffectType::None;  ///< the type that other rules see, if it differs
  };

  EffectType type;
  CombatEffect& (*make)(const EffectMaking&);
  std::int32_t (*score)(const EffectScoring&);  ///< null means 0
  Copy copy;
  Details its;

  bool Is(EffectTraits trait) const { return its.traits & trait; }
  float Value(const GameData& data, const EffectRequest& request) const;
  /// Returns null for types that cannot be created.
  static const EffectKind* Of(EffectType type);
};

/// Arguments for the constructor of an effect.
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

/// The kinds of one group of effects.
using EffectKinds = std::span<const EffectKind>;
extern const EffectKinds statEffects, modifyingEffects, damagingEffects, bombEffects, deathEffects, healingEffects,
    controlEffects, immunityEffects, stackingEffects, auraEffects, protectiveEffects, guardEffects, extraActionEffects,
    resurrectionEffects, manipulatingEffects, turnBarEffects;

/// Reads a fraction from the effects table, which contains percent.
float EffectShare(const GameData& data, std::string_view key);
float EffectShare(const MissionInstance& mission, std::string_view key);

/// Converts a name to an enum. An empty text gives None. Reports unknown names and returns nothing.
template <class Names>
std::optional<EnumOf<Names>> NamedIn(const Names& names, EffectText text) {
  using Member = EnumOf<Names>;
  if (text.IsEmpty()) return Member::None;
  const auto found = FindEnum(text.Text(), names);
  if (!found) Logger::Error("Effects cannot apply to '" + text.Text() + "'", Logger::LocalAndRemote);
  return found;
}

// --- scores shared by many kinds ---
bool IsCursed(const BattleEntity& unit);
std::int32_t ScoreBuff(const EffectScoring& it);    ///< 10, or 0 if a curse would block it
std::int32_t ScoreDebuff(const EffectScoring& it);  ///< 10, or 0 if the unit is immune
std::int32_t ScoreHarm(const EffectScoring& it);    ///< like ScoreDebuff, but also 0 if the unit is invincible
std::int32_t ScoreRegeneration(const EffectScoring& it);
template <std::int32_t score>
std::int32_t Always(const EffectScoring&) {
  return score;
}

/// Calls `use` with each key and value of a text like "exclusive=false,color=red".
template <class Use>
void ForEachSetting(EffectText text, Use&& use) {
  for (const std::string_view setting : Split(text.Text(), ',')) {
    const std::size_t end = std::min(setting.find('='), setting.size());
    use(setting.substr(0, end), setting.substr(std::min(end + 1, setting.size())));
  }
}

/// A copy of some of a unit's effects, which does not change with the list.
class EffectPicks {
 public:
  template <class Test>
  EffectPicks(const BattleEntity& unit, Test&& test) {
    for (CombatEffect* effect : EffectsOf(unit))
      if (test(*effect)) picks_.push_back(effect);
  }
  /// Returns a random one and removes it from this copy. Null if none is left.
  CombatEffect* Take();
  auto begin() const { return picks_.begin(); }
  auto end() const { return picks_.end(); }

 private:
  static std::span<CombatEffect* const> EffectsOf(const BattleEntity& unit);

  std::array<std::byte, 512> room_;
  std::pmr::monotonic_buffer_resource memory_{room_.data(), room_.size()};
  std::pmr::vector<CombatEffect*> picks_{&memory_};
};

/// Applies and starts an effect. Returns null if the unit does not accept it.
CombatEffect* GiveEffect(MissionInstance& mission, BattleEntity* attacker, BattleEntity& unit,
                         const EffectRequest& request, Show& show, AttackRecord* record);

/// Damages a unit without a hit. Only its own effects and passives can change the damage.
void DealDamage(MissionInstance& mission, BattleEntity& creator, BattleEntity& victim, DamageType type, float amount,
                std::string_view note, Show& show, BattleEntity* affector = nullptr);
/// True for damage from effects at the start of turns.
bool IsTick(DamageType type);
/// True for damage that is not a hit.
bool IsIndirect(DamageType type);

}  // namespace corvane
