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

enum class ElementCompare : std::int32_t { Disadvantage, Neutral, Advantage };

/// Compares an attacker's element with the target's. Light and dark are strong against each other, and so are shadow
/// and ethereal.
constexpr ElementCompare compareElement(ElementType base, ElementType target) {
  using enum ElementType;
  const auto isOneOf = [](ElementType element, ElementType a, ElementType b) { return element == a || element == b; };
  if (base == target) return ElementCompare::Neutral;
  if (base <= Water && target <= Water)  // each is strong against the next one
    return (static_cast<int>(base) + 1) % 3 == static_cast<int>(target) ? ElementCompare::Advantage
                                                                        : ElementCompare::Disadvantage;
  const bool areRivals = (isOneOf(base, Light, Dark) && isOneOf(target, Light, Dark)) ||
                         (isOneOf(base, Shadow, Ethereal) && isOneOf(target, Shadow, Ethereal));
  return areRivals ? ElementCompare::Advantage : ElementCompare::Neutral;
}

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
