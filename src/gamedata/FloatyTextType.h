/*
 * Lists the kinds of floating text and pairs each one with its name as text, so code can translate
 * between the two by searching one array.
 */
#pragma once

#include <cstdint>
#include <string_view>
#include <utility>

namespace corvane {

/// Kinds of floating texts in battles and over rewards.
enum class FloatyTextType : std::int32_t {
  Normal,
  Heal,
  CritHeal,
  Crit,
  SuperCrit,
  Blocked,
  Status,
  Reward,
  RewardSpecial
};

// A new kind needs an entry here too; the compiler doesn't notice a missing one.
constexpr std::pair<FloatyTextType, std::string_view> floatyTextTypeNames[] = {
    {FloatyTextType::Normal, "Normal"},
    {FloatyTextType::Heal, "Heal"},
    {FloatyTextType::CritHeal, "CritHeal"},
    {FloatyTextType::Crit, "Crit"},
    {FloatyTextType::SuperCrit, "SuperCrit"},
    {FloatyTextType::Blocked, "Blocked"},
    {FloatyTextType::Status, "Status"},
    {FloatyTextType::Reward, "Reward"},
    {FloatyTextType::RewardSpecial, "RewardSpecial"}};

}  // namespace corvane
