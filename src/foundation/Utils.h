#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <typeinfo>

#include "foundation/Logger.h"

namespace corvane {

/// Names of players and guilds must be ASCII.
bool IsStringASCIICharset(std::string_view text);

/// 1994 gives MCMXCIV, 0 gives an empty text. Throws ArgumentError outside 0 to 3999.
std::string ToRoman(std::int32_t number);

enum class RoundStyle : std::int32_t { Down = -1, Nearest = 0, Up = 1 };
/// Rounds to a number of decimals, halves to the even neighbour.
float SetPrecision(float value, std::int32_t decimals, RoundStyle style = RoundStyle::Nearest);

/// Describes a value for logs: texts, numbers, the result of `ToString()`, or else the class name.
template <class T>
std::string TextOf(const T& value) {
  if constexpr (std::convertible_to<const T&, std::string_view>)
    return std::string(std::string_view(value));
  else if constexpr (requires { value.ToString(); })
    return value.ToString();
  else if constexpr (requires { value.first; })
    return '[' + TextOf(value.first) + ", " + TextOf(value.second) + ']';
  else if constexpr (requires { *value; })
    return value ? TextOf(*value) : std::string();
  else if constexpr (requires { std::to_string(value); })
    return std::to_string(value);
  else
    return typeid(value).name();
}

/// Lists all elements: "[a, b, c]".
template <class Range>
std::string ToContentString(const Range& range) {
  std::string text = "[";
  for (const auto& element : range) text += (text.size() > 1 ? ", " : "") + TextOf(element);
  return text + ']';
}

/// Replaces the value of an existing key and reports it, because keys should be unique.
template <class Map>
void LoggedAdd(Map& map, const typename Map::key_type& key, typename Map::mapped_type value,
               std::string_view logIfError) {
  const auto [place, added] = map.try_emplace(key, value);
  if (added) return;
  std::string log = "key:\t" + TextOf(key) + "\nval_new:\t" + TextOf(value) + "\nval_old:\t" + TextOf(place->second) +
                    "\nerror_help:\t" + std::string(logIfError) + '\n';
  Logger::Error("Failed attempt to add key to value, unexpected collision", Logger::LocalAndRemote,
                {{"log", std::move(log)}});
  place->second = std::move(value);
}

}  // namespace corvane
