/*
 * Pairs each alignment with its lower-case word for use in bindings or lookups. A new enumerator
 * also needs a row in its table, as the compiler does not check that.
 */
#pragma once

#include <cstdint>
#include <string_view>
#include <utility>

namespace engine {

enum class HorizontalAlign : std::uint8_t { Left, Center, Right };
enum class VerticalAlign : std::uint8_t { Top, Middle, Bottom };

inline constexpr std::pair<HorizontalAlign, std::string_view> HorizontalAlignNames[] = {
    {HorizontalAlign::Left, "left"}, {HorizontalAlign::Center, "center"}, {HorizontalAlign::Right, "right"}};
inline constexpr std::pair<VerticalAlign, std::string_view> VerticalAlignNames[] = {
    {VerticalAlign::Top, "top"}, {VerticalAlign::Middle, "middle"}, {VerticalAlign::Bottom, "bottom"}};

}  // namespace engine
