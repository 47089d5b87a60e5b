#include "realm/game/NewItems.h"

#include <algorithm>

#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"

namespace corvane::realm {
namespace {

using Slot = QxEquipment_SlotType;
using Stat = QxEquipment_StatType;
using Jewel = QxEquipment_JewelType;

constexpr std::pair<Slot, Stat> mainStats[] = {{Slot::helm, Stat::hpFlat},        {Slot::chest, Stat::armorFlat},
                                               {Slot::boots, Stat::speedPercent}, {Slot::weapon, Stat::powerFlat},
                                               {Slot::ring, Stat::critPercent},   {Slot::gloves, Stat::ampPercent},
                                               {Slot::crown, Stat::hpPercent}};

constexpr std::pair<Jewel, Stat> jewelStats[] = {{Jewel::Power, Stat::powerFlat},     {Jewel::HP, Stat::hpFlat},
                                                 {Jewel::Armor, Stat::armorFlat},     {Jewel::Crit, Stat::critPercent},
                                                 {Jewel::Amp, Stat::ampPercent},      {Jewel::Speed, Stat::speedFlat},
                                                 {Jewel::AimDodge, Stat::aimPercent}, {Jewel::Ability, Stat::ability}};

/// Sockets by rarity: rarer equipment has more. Crowns also start with one for an ability jewel.
constexpr Jewel sockets[] = {Jewel::Power, Jewel::HP, Jewel::Armor, Jewel::Speed};

template <class Key, std::size_t Size>
Stat StatOf(const std::pair<Key, Stat> (&stats)[Size], Key key) {
  const auto row = std::ranges::find(stats, key, &std::pair<Key, Stat>::first);
  return row == std::end(stats) ? Stat::Unknown : row->second;
}

}  // namespace

std::int64_t HeroXp(const GameData& data, std::int32_t stars, std::int32_t level) {
  return data.heroLevelXPRequired[std::to_string(stars) + '_' + std::to_string(level)];
}

QxItem_HeroItem NewHero(const GameData& data, const std::string& key, std::int32_t stars, std::int32_t level) {
  const HeroData& kind = data.heroData[key];
  QxItem_HeroItem hero;
  hero.type = QxItem_InventoryType::Hero;
  hero.heroKey = key;
  hero.stars = stars > 0 ? stars : kind.natStars;
  hero.xp = HeroXp(data, hero.stars, kind.heroType == HeroType::material ? hero.stars * 10 : level);
  hero.rank = 1;
  hero.abilityUpgradeCount.resize(6);
  return hero;
}

QxItem_EquipmentItem NewEquipment(const GameData& data, const std::string& key, std::int32_t stars, std::int32_t level,
                                  QxEquipment_Rarity rarity) {
  const Row row = data.equipmentData.At(key);
  QxItem_EquipmentItem piece;
  piece.type = QxItem_InventoryType::Equipment;
  piece.equipmentKey = key;
  piece.slotType = convertToEnum<Slot>(row.Get<std::string>("slotKey"));
  piece.setType = convertToEnum<QxEquipment_SetType>(row.Get<std::string>("setKey"));
  piece.statType = StatOf(mainStats, piece.slotType);
  piece.stars = stars;
  piece.level = level;
  piece.rarity = rarity;
  if (data.equipmentArtifactData.Has(key)) piece.artifactKey = key;
  if (piece.slotType == Slot::crown) piece.abilityKey = key;
  if (piece.slotType == Slot::crown) piece.jewelSlots.emplace_back().jewelType = Jewel::Ability;
  for (std::size_t i = 0; i < static_cast<std::size_t>(rarity) && piece.jewelSlots.size() < std::size(sockets); ++i)
    piece.jewelSlots.emplace_back().jewelType = sockets[i];
  return piece;
}

QxItem_JewelItem NewJewel(QxEquipment_JewelType type, std::int32_t stars, std::int32_t level) {
  QxItem_JewelItem jewel;
  jewel.type = QxItem_InventoryType::Jewel;
  jewel.jewelType = type;
  jewel.primaryStat = StatOf(jewelStats, type);
  if (type == Jewel::Ability) jewel.abilityKey = stars < 4 ? "stone_keepsake" : "stone_beacon";
  jewel.stars = stars;
  jewel.level = level;
  return jewel;
}

}  // namespace corvane::realm
