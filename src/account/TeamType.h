#pragma once

#include <cstdint>
#include <string_view>
#include <utility>

namespace corvane {

enum class TeamType : std::int32_t { Player, Opponent, None, Ally };

constexpr std::pair<TeamType, std::string_view> teamTypeNames[] = {
    {TeamType::Player, "Player"}, {TeamType::Opponent, "Opponent"}, {TeamType::None, "None"}, {TeamType::Ally, "Ally"}};

}  // namespace corvane
