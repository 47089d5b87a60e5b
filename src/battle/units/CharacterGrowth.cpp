/*
 * Derives a hero's level, base stats, rank limit, sacrifice XP and affordable ascensions from its
 * XP, Stars, Rank and NaturalStars together with the game data tables. Level() is the hub: the
 * stat and sacrifice calculations go through it, so they follow a change of XP or Stars without a
 * refresh call. The XP previews stop at the max level for the current stars and leave the hero
 * unchanged.
 */
#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "battle/units/HeroTables.h"
#include "foundation/EnumTable.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "gamedata/HeroLookups.h"
#include "protocol/account.h"

namespace corvane {
namespace {

bool CanLocalPlayerAfford(std::string_view costTable, std::int32_t level) {
  // Refuses a level without a row before GetAscensionCost looks it up: with 5 rows, levels 0 to 4
  // go on. An empty price list then counts as affordable, because all_of is true for it.
  if (GameData::Current().statAscensionCosts.Find(costTable).Size() <= static_cast<std::size_t>(level)) return false;
  const auto prices = GetAscensionCost(costTable, level);
  return std::ranges::all_of(
      prices, [](const QxCurrency_Pair& price) { return LocalPlayer().currency.CanAffordCurrencyPair(price); });
}

}  // namespace

// --- levels ---

std::int32_t Character::Level() const {
  // The cached level is keyed by XP and Stars, so code may write either field directly and the
  // next call recomputes.
  if (levelXP_ != XP || levelStars_ != Stars) {
    level_ = Tables().LevelForXP(XP, Stars);
    levelXP_ = XP;
    levelStars_ = Stars;
  }
  return level_;
}

std::int32_t Character::GetLevelForXp(std::int64_t xp) const {
  return Tables().LevelForXP(std::min(xp, Tables().xpRequiredForLevelAtStars(GetMaxLevelForStars(), Stars)), Stars);
}

std::int32_t Character::getLevelAfterAddingXp(std::int64_t added, std::int64_t* xpIntoLevel) const {
  const std::int64_t most = Tables().xpRequiredForLevelAtStars(GetMaxLevelForStars(), Stars);
  // Compares with most - added instead of adding first, so a huge gain cannot overflow. With most
  // 1000 and added 300, XP 800 gives 1000 and XP 600 gives 900.
  const std::int64_t total = XP >= most - added ? most : XP + added;
  const std::int32_t level = Tables().LevelForXP(total, Stars);
  if (xpIntoLevel) *xpIntoLevel = total - Tables().xpRequiredForLevelAtStars(level, Stars);
  return level;
}

std::int64_t Character::getXpMaxForCurrentLevel() const {
  // This is the total XP at which the next level starts, not the amount still missing. Max level
  // gives 0, so check for that before dividing by it.
  return IsMaxLevel() ? 0 : Tables().xpRequiredForLevelAtStars(Level() + 1, Stars);
}

std::int32_t Character::GetMaxLevelForStars() const { return Tables().AtStars(Stars).maxLevel; }

bool Character::isMaxStar() const { return Stars >= Tables().GetMaxStars(); }

float Character::DefaultBase(StatType stat) const {
  const bool isAlwaysOne =
      stat == StatType::HealingReceivedBoost || stat == StatType::HealingOutputBoost || stat == StatType::AllDamage;
  const float born = isAlwaysOne ? 1 : Tables().AtStars(NaturalStars).bases[stat];
  float mod = isAlwaysOne || stat == StatType::PowerScore ? 1
              : IsAscended                                ? EntityData().ascendedStatMods[stat]
                                                          : EntityData().statMods[stat];
  if (!statModOverrides.empty()) {
    // The key is the stat name plus "ModA" for ascended heroes or "Mod" for others. An override
    // replaces the modifier from the hero data instead of multiplying it, and it also applies to
    // the stats fixed at 1.
    const auto given =
        statModOverrides.find(std::string(convertToString(stat, statTypeNames)) + (IsAscended ? "ModA" : "Mod"));
    if (given != statModOverrides.end()) mod = given->second;
  }

  const bool growsWithLevel =
      stat == StatType::Power || stat == StatType::Armor || stat == StatType::HP || stat == StatType::PowerScore;
  if (!growsWithLevel) return mod * born;
  const HeroTables::Stars& now = Tables().AtStars(Stars);
  // Stars scale the birth value, and each level after the first adds a share of that same value.
  // With mod 1, born 100, star multiplier 1.5, level multiplier 0.1 and level 11 this is 150 + 100
  // = 250.
  return mod *
         (born * now.starPowerScoreMultiplier + born * (now.levelStatMultiplier * static_cast<float>(Level() - 1)));
}

// --- ranks ---

bool Character::isMaxRank() const { return Rank >= RANK_HERO_MAX_RANK(); }

std::int64_t Character::GetMaxRankXPForRank() const {
  const Row row =
      GameData::Current().rankStatsData.Find("nat" + std::to_string(NaturalStars) + "_r" + std::to_string(Rank));
  // Rows have keys such as nat3_r2. A missing row means practically no limit, while a row without
  // the column gives 0.
  return row ? row.GetOr("maxRankXP", std::int64_t{0}) : std::numeric_limits<std::int32_t>::max();
}

// --- fusion ---

std::int32_t Character::GetSacrificeXP(float bonus) const {
  const Row level = GameData::Current().heroLevelsData.Find(std::to_string(Stars) + '_' + std::to_string(Level()));
  if (!level || !level.Has("sacrificeXp")) {
    Logger::Error("missing sacrificeXp entry hero @" + XmlName() + ' ' + std::to_string(Stars) + '*' +
                  std::to_string(Level()));
    return 0;
  }
  const float own = IsAscended ? EntityData().ascendedFusionXpBonus : EntityData().fusionXpBonus;
  // The caller's bonus is added to the hero's own factor before multiplying: factor 1, bonus 0.25
  // and 200 XP give 250.
  return RoundToInt32((own + bonus) * static_cast<float>(level.GetOr("sacrificeXp", 0)));
}

std::int32_t Character::SacrificeXPForFusion(const Character& receiver, float bonus) const {
  const std::int32_t xp = GetSacrificeXP(bonus);
  // Only an XP hero of the receiver's element earns the extra factor, which applies to the already
  // rounded amount: 250 at 1.5 becomes 375.
  if (!EntityData().isXpHero || Element != receiver.Element) return xp;
  return RoundToInt32(static_cast<float>(xp) *
                      GameData::Current().gameDefs.GetOr("sameElementNonBattleHeroFusionBonus", 1.0f));
}

std::string Character::GetFuseOfferID(const Character& target, const Character& material) {
  return "fuse_target_" + std::to_string(target.Stars) + "star_material_" + std::to_string(material.Stars) + "star";
}

std::string Character::GetTrainOfferID(const Character& target, const Character& material) {
  return "train_target_" + std::to_string(target.Stars) + "star_material_" + std::to_string(material.Stars) + "star";
}

std::string Character::GetRankupOfferID(std::int32_t rankFrom) { return "rankup_target_" + std::to_string(rankFrom); }

// --- ascension ---

std::int32_t Character::getAscensionLevelForStat(StatType stat) const {
  const auto count = statAscensionCount_.find(stat);
  return count == statAscensionCount_.end() ? 0 : count->second;
}

std::int32_t Character::getMaxAscensionLevelForStat() {
  return GameData::Current().gameDefs.GetOr("max_stat_ascension_level", 20);
}

bool Character::CanLocalPlayerAffordAscension() const {
  return CanLocalPlayerAfford(EntityData().ascensionCostTable, 0);
}

bool Character::CanLocalPlayerAffordAStatAscension() const {
  const HeroData& kind = EntityData();
  if (kind.isEvoHero || kind.isSkillHero || kind.isXpHero || kind.isRankXpHero) return false;
  const auto most =
      static_cast<std::int32_t>(LocalPlayer().perkManager.getPerkData(QxAccount_PerkType::MaxAscensionLevel));
  constexpr StatType ascendable[] = {StatType::Power, StatType::HP,  StatType::Armor,
                                     StatType::Amp,   StatType::Aim, StatType::Dodge};
  return std::ranges::any_of(ascendable, [&](StatType stat) {
    const std::int32_t level = getAscensionLevelForStat(stat);
    // Row 0 of the cost table prices the ascension itself, so a stat at level 0 is paid from row
    // 1. One affordable stat below the perk's limit is enough.
    return level < most && CanLocalPlayerAfford(kind.ascensionCostTable, level + 1);
  });
}

}  // namespace corvane
