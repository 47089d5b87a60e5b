#include "account/AccountLevels.h"

#include <limits>

#include "engine/files/Preferences.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

using engine::Preferences;

constexpr const char* DeclinedDownloads = "DoNotOfferEnablingFullDownloadsAgain";

/// The first row is the first level.
const Table& TableOf(LevelTrack::Kind kind) {
  const GameData& data = GameData::Current();
  switch (kind) {
    case LevelTrack::Kind::VIP:
      return data.vipLevelsData;
    case LevelTrack::Kind::CorvaneRaidVIP:
      return data.corvaneRaidVIPLevelsData;
    default:
      return data.accountData;
  }
}

}  // namespace

std::int32_t LevelTrack::MaximumLevel() const { return static_cast<std::int32_t>(TableOf(kind_).Size()); }

std::int32_t LevelTrack::XPForLevel(std::int32_t level) const {
  constexpr std::int32_t unreachable = std::numeric_limits<std::int32_t>::max();
  if (level < 1) return 0;
  if (level > MaximumLevel()) return unreachable;
  return TableOf(kind_)[static_cast<std::size_t>(level - 1)].GetOr("xpRequired", unreachable);
}

std::int32_t LevelTrack::LevelForXP(std::int64_t xp) const {
  // All players have an account level, but not all have a VIP level.
  std::int32_t level = kind_ == Kind::Account ? 1 : 0;
  while (level < MaximumLevel() && xp >= XPForLevel(level + 1)) ++level;
  return level;
}

float LevelTrack::PercentTowardsNextLevel(std::int64_t xp) const {
  const std::int32_t level = LevelForXP(xp);
  if (level >= MaximumLevel()) return 1;
  const std::int64_t from = kind_ == Kind::Account ? XPForLevel(level) : 0;
  const std::int64_t way = XPForLevel(level + 1) - from;
  return way > 0 ? static_cast<float>(xp - from) / static_cast<float>(way) : 1;
}

std::int32_t LevelOnTrack::Level(std::int64_t xp) const {
  if (xp != xp_ || level_ < 0) {
    level_ = LevelForXP(xp);
    xp_ = xp;
  }
  return level_;
}

std::int32_t AirshipForLevel(std::int32_t accountLevel) {
  const Table& levels = GameData::Current().accountData;
  if (accountLevel < 1 || static_cast<std::size_t>(accountLevel) > levels.Size()) return 0;
  return levels[static_cast<std::size_t>(accountLevel - 1)].GetOr("maxTeams", 0);
}

std::int32_t LastKnownClientCachedAccountLevel() { return Preferences::GetInt("LastKnownClientCachedAccountLevel"); }
void SetLastKnownClientCachedAccountLevel(std::int32_t level) {
  Preferences::SetInt("LastKnownClientCachedAccountLevel", level);
}

bool DoNotOfferEnablingFullDownloadsAgain() { return Preferences::GetInt(DeclinedDownloads) > 0; }
void SetDoNotOfferEnablingFullDownloadsAgain(bool declined) {
  Preferences::SetInt(DeclinedDownloads, declined ? 1 : 0);
}

}  // namespace corvane
