/*
 * Answers small questions from the current game data: the sprite of an emblem, the duration of an
 * exploration, and the arena tier of a trophy count. The tier functions rely on rows in ascending
 * order of their minimum.
 */
#include "gamedata/Lookups.h"

#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

constexpr std::string_view heroEmblem = "hero|";

/// The art of some heroes is named after the hero instead of its definition. Two elements have old names there.
std::string SpriteOfHeroKey(std::string name, bool ascended) {
  if (ascended && !name.starts_with("xpmat")) name += "_asc";
  name = ReplaceAll(std::move(name), "_light", "_order");
  name = ReplaceAll(std::move(name), "_dark", "_chaos");
  return name;
}

}  // namespace

std::string emblemIDToPath(std::string_view emblemID, bool isGuildEmblem) {
  const GameData& data = GameData::Current();
  std::string id(emblemID);
  if (id.empty() || (isGuildEmblem && !data.emblemsData.Has(id))) {
    const Row standard = data.emblemsData.Find("guild_default");
    // For guilds this is already a sprite name, which is returned unchanged below unless it is
    // also a key of the table.
    id = !isGuildEmblem ? "hero|pistoleer_fire" : standard ? standard.GetOr("iconName", "") : "";
  }
  if (!id.starts_with(heroEmblem)) {
    const Row row = data.emblemsData.Find(id);
    return row ? row.GetOr("iconName", "") : id;
  }

  // "hero|knight_fire_a" becomes the key "knight_fire" with `ascended` set. If that hero has no
  // bundle for the ascended form, the result is "knight_fire_asc".
  std::string heroKey = id.substr(heroEmblem.size());
  const bool ascended = heroKey.ends_with("_a");
  if (ascended) heroKey.resize(heroKey.size() - 2);
  const HeroData* hero = data.heroData.Find(heroKey);
  if (!hero) return {};
  const std::string& bundle = ascended ? hero->bundleAscended : hero->bundle;
  return bundle.empty() ? SpriteOfHeroKey(heroKey, ascended) : bundle;
}

std::int32_t GetExploreTimeForKey(std::string_view key) {
  // The table contains minutes, so 90 gives 5400 seconds.
  if (const Row row = GameData::Current().exploreTimesData.Find(key))
    return WrapMultiply(row.Get<std::int32_t>("time"), 60);
  Logger::Warning("Unknown explore time key: " + std::string(key), Logger::LocalAndRemote);
  return 0;
}

Row ArenaTierForTrophyCount(std::int64_t trophies) {
  const Table& tiers = GameData::Current().arenaTierData;
  Row reached = tiers[0];
  // The loop does not stop early, so the last tier reached wins. With minimums of 0, 400 and 800,
  // 500 trophies give the tier of 400, and the next one is that of 800.
  for (const Row tier : tiers)
    if (tier.GetOr("minTrophyCount", 0) <= trophies) reached = tier;
  return reached;
}

Row NextArenaTierForTrophyCount(std::int64_t trophies) {
  for (const Row tier : GameData::Current().arenaTierData)
    if (tier.GetOr("minTrophyCount", 0) > trophies) return tier;
  return {};
}

std::string ArenaRankForTrophyCount(std::int32_t trophies) {
  const std::string name = ArenaTierForTrophyCount(trophies).GetOr("tierNameID", "");
  return Services::Get<LocalizationService>().GetLocalizedString(name);
}

}  // namespace corvane
