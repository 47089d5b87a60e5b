#pragma once

#include <cstdint>
#include <type_traits>

namespace corvane {

/// Events and questions that effects and passives can handle. Each unit knows which hooks its effects and passives
/// implement, so that others are not called.
enum class Hook : std::uint32_t {
  Stats = 1 << 0,  ///< changes stats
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
  StatsAtRead = 1 << 20  ///< changes a stat depending on another stat or unit, so it is calculated at each read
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

/// Returns the hook if a class overrides the function:   HookIf(&T::checkDamage, &Base::checkDamage, Hook::...)
template <class Own, class Inherited>
constexpr Hooks HookIf(Own, Inherited, Hook hook) {
  return std::is_same_v<Own, Inherited> ? Hooks() : Hooks(hook);
}

}  // namespace corvane
