#pragma once

#include <cstdint>
#include <type_traits>

namespace corvane {

/// What the rules of a battle ask effects and passives. A unit knows which of these anything on it answers, so that
/// nobody is asked for nothing.
enum class Hook : std::uint32_t {
  Stats = 1 << 0,  ///< it changes stats
  AllowEffect = 1 << 1,
  MissionBegin = 1 << 2,
  StageBegin = 1 << 3,
  SelfTurnBegin = 1 << 4,
  TurnBegin = 1 << 5,
  GeneralTurnTaken = 1 << 6,
  TurnAllowed = 1 << 7,
  CheckInit = 1 << 8,
  CheckDamage = 1 << 9,
  CheckFinalDamage = 1 << 10,
  TakeDamage = 1 << 11,
  CheckHealing = 1 << 12,
  TakeHealing = 1 << 13,
  ReactToAttack = 1 << 14,
  ReactToHit = 1 << 15,
  ReactToEffect = 1 << 16,
  ReactToEffectPurged = 1 << 17,
  CharacterDied = 1 << 18,
  Resurrect = 1 << 19,
  StatsAtRead = 1 << 20  ///< what it gives to a stat follows another stat or unit, and is asked at each read
};

class Hooks {
 public:
  constexpr Hooks() = default;
  constexpr Hooks(Hook hook) : bits_(static_cast<std::uint32_t>(hook)) {}
  constexpr Hooks& operator|=(Hooks other) {
    bits_ |= other.bits_;
    return *this;
  }
  constexpr Hooks operator|(Hooks other) const { return Hooks(*this) |= other; }
  constexpr bool Has(Hook hook) const { return bits_ & static_cast<std::uint32_t>(hook); }

 private:
  std::uint32_t bits_ = 0;
};

/// The hook, if a class has an operation of its own for it:   HookIf(&T::checkDamage, &Base::checkDamage, Hook::...)
template <class Own, class Inherited>
constexpr Hooks HookIf(Own, Inherited, Hook hook) {
  return std::is_same_v<Own, Inherited> ? Hooks() : Hooks(hook);
}

}  // namespace corvane
