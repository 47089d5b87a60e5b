#include "realm/game/NewItems.h"

#include <algorithm>

#include "gamedata/GameData.h"
#include "protocol/EnumNames.h"

namespace corvane::realm {
namespace {

using Slot = QxEquipment_SlotType;
using Stat = QxEquipment_StatType;
using Jewel = QxEquipment_JewelType;

struct PieceKind {
  Slot slot;
  Stat mainStat;
  Jewel sockets[4];  ///< Rarer pieces have more of them. All crowns have the first one.
};
constexpr PieceKind pieceKinds[] = {
    {Slot::helm, Stat::hpFlat, {Jewel::HP, Jewel::Power, Jewel::Armor, Jewel::AimDodge}},
    {Slot::chest, Stat::armorFlat, {Jewel::Armor, Jewel::AimDodge, Jewel::HP, Jewel::Power}},
    {Slot::boots, Stat::speedPercent, {Jewel::Speed, Jewel::AimDodge, Jewel::HP, Jewel::Power}},
    {Slot::weapon, Stat::powerFlat, {Jewel::Power, Jewel::Crit, Jewel::HP, Jewel::Speed}},
    {Slot::ring, Stat::critPercent, {Jewel::Power, Jewel::HP, Jewel::Crit, Jewel::Amp}},
    {Slot::gloves, Stat::ampPercent, {Jewel::Amp, Jewel::Crit, Jewel::Power, Jewel::Armor}},
    {Slot::crown, Stat::hpPercent, {Jewel::Ability, Jewel::AimDodge, Jewel::HP, Jewel::Power}}};

constexpr std::pair<Jewel, Stat> jewelStats[] = {{Jewel::Power, Stat::powerFlat},     {Jewel::HP, Stat::hpFlat},
                                                 {Jewel::Armor, Stat::armorFlat},     {Jewel::Crit, Stat::critPercent},
                                                 {Jewel::Amp, Stat::ampPercent},      {Jewel::Speed, Stat::speedFlat},
                                                 {Jewel::AimDodge, Stat::aimPercent}, {Jewel::Ability, Stat::ability}};

Stat StatOf(Jewel type) {
  const auto row = std::ranges::find(jewelStats, type, &std::pair<Jewel, Stat>::first);
  return row == std::end(jewelStats) ? Stat::Unknown : row->second;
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
  piece.stars = stars;
  piece.level = level;
  piece.rarity = rarity;
  if (data.equipmentArtifactData.Has(key)) piece.artifactKey = key;
  if (piece.slotType == Slot::crown) piece.abilityKey = key;
  const auto kind = std::ranges::find(pieceKinds, piece.slotType, &PieceKind::slot);
  if (kind == std::end(pieceKinds)) return piece;
  piece.statType = kind->mainStat;
  const std::size_t count = static_cast<std::size_t>(rarity) + (piece.slotType == Slot::crown);
  for (std::size_t i = 0; i < std::min(count, std::size(kind->sockets)); ++i)
    piece.jewelSlots.emplace_back().jewelType = kind->sockets[i];
  return piece;
}

QxItem_JewelItem NewJewel(QxEquipment_JewelType type, std::int32_t stars, std::int32_t level) {
  QxItem_JewelItem jewel;
  jewel.type = QxItem_InventoryType::Jewel;
  jewel.jewelType = type;
  jewel.primaryStat = StatOf(type);
  if (type == Jewel::Ability) jewel.abilityKey = stars < 4 ? "stone_keepsake" : "stone_beacon";
  jewel.stars = stars;
  jewel.level = level;
  return jewel;
}

}  // namespace corvane::realm
