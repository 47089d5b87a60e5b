#pragma once

#include <string>
#include <string_view>

namespace corvane {

/// Whether the text holds nothing but ASCII, as names of players and guilds must.
bool IsStringASCIICharset(std::string_view text);

/// 1994 is MCMXCIV and 0 the empty text. Throws ArgumentError outside 0 to 3999.
std::string ToRoman(std::int32_t number);

enum class RoundStyle : std::int32_t { Down = -1, Nearest = 0, Up = 1 };
/// Rounded to that many decimals; halves go to the even neighbour.
float SetPrecision(float value, std::int32_t decimals, RoundStyle style = RoundStyle::Nearest);

}  // namespace corvane
