#pragma once

#include <cstdint>
#include <string_view>
#include <utility>

namespace corvane {

enum class ElementType : std::int32_t { Fire, Nature, Water, Light, Dark, Shadow, Ethereal, None };

constexpr std::pair<ElementType, std::string_view> elementNames[] = {
    {ElementType::Fire, "fire"},         {ElementType::Nature, "nature"}, {ElementType::Water, "water"},
    {ElementType::Light, "light"},       {ElementType::Dark, "dark"},     {ElementType::Shadow, "shadow"},
    {ElementType::Ethereal, "ethereal"}, {ElementType::None, "none"}};
constexpr const auto& XmlNames(ElementType) { return elementNames; }

}  // namespace corvane
