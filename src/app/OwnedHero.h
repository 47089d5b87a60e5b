#pragma once

#include <string>

#include "gamedata/HeroData.h"
#include "protocol/hero.h"
#include "ui/StarWidget.h"

namespace corvane {

/// A hero of the player, and what the game data says of its kind.
struct OwnedHero {
  QxItem_HeroItem item;
  const HeroData* kind;

  std::int32_t Level() const;
  /// By nature and growth, without what it wears.
  float BaseStat(StatType stat) const;
  /// Of its definition and its portrait.
  const std::string& XmlName() const { return item.isAscended ? kind->ascendedXmlName : kind->heroKey; }
  /// As keys of texts and sprites end: "fire".
  std::string_view ElementName() const;
  StarRankWidgetColor StarColor() const;
};

}  // namespace corvane
