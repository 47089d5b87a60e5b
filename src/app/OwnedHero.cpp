#include "app/OwnedHero.h"

#include "foundation/EnumTable.h"
#include "gamedata/GameData.h"

namespace corvane {

std::int32_t OwnedHero::Level() const {
  const Keyed<std::int64_t>& xpRequired = GameData::Current().heroLevelXPRequired;
  std::int32_t level = 1;
  const auto next = [&] { return xpRequired.Find(std::to_string(item.stars) + '_' + std::to_string(level + 1)); };
  while (next() && *next() <= item.xp) ++level;
  return level;
}

float OwnedHero::BaseStat(StatType stat) const {
  const Table& stars = GameData::Current().heroStarsData;
  const std::string column = std::string(convertToString(stat, statTypeNames)) + "Base";
  const float born = (item.isAscended ? kind->ascendedStatMods : kind->statMods)[stat] *
                     stars[static_cast<std::size_t>(kind->natStars)].GetOr(column, 0.0f);
  if (stat != StatType::HP && stat != StatType::Power && stat != StatType::Armor) return born;
  const Row now = stars[static_cast<std::size_t>(item.stars)];
  return born * (now.GetOr("starPowerScoreMultiplier", 0.0f) +
                 now.GetOr("levelPowerScoreMultiplier", 1.0f) * static_cast<float>(Level() - 1));
}

std::string_view OwnedHero::ElementName() const { return convertToString(kind->element, elementNames); }

StarRankWidgetColor OwnedHero::StarColor() const {
  if (item.isAscended) return StarRankWidgetColor::HighRank;
  return kind->ascendedXmlName.empty() ? StarRankWidgetColor::LowRank : StarRankWidgetColor::Normal;
}

}  // namespace corvane
