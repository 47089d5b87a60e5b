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

enum class FactionType : std::int32_t { Imperium, Enlightened, Berserker, Nomad, Fae, Mechborn, Voidspawn, None };

constexpr std::pair<FactionType, std::string_view> factionNames[] = {{FactionType::Imperium, "imperium"},
                                                                     {FactionType::Enlightened, "enlightened"},
                                                                     {FactionType::Berserker, "berserker"},
                                                                     {FactionType::Nomad, "nomad"},
                                                                     {FactionType::Fae, "fae"},
                                                                     {FactionType::Mechborn, "mechborn"},
                                                                     {FactionType::Voidspawn, "voidspawn"},
                                                                     {FactionType::None, "none"}};
constexpr const auto& XmlNames(FactionType) { return factionNames; }

}  // namespace corvane
