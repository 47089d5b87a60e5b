#pragma once

#include <cstdint>

namespace corvane {

/// A way to rise by experience, with a table that says how much each level takes in all.
class LevelTrack {
 public:
  enum class Kind { Account, VIP, CorvaneRaidVIP };
  explicit constexpr LevelTrack(Kind kind) : kind_(kind) {}

  std::int32_t MaximumLevel() const;
  /// More than anybody has for a level that there is none of.
  std::int32_t XPForLevel(std::int32_t level) const;
  std::int32_t LevelForXP(std::int64_t xp) const;
  /// How much of the way to the next level is done, from 0 to 1. Both kinds of VIP count from nothing, not from the
  /// level reached.
  float PercentTowardsNextLevel(std::int64_t xp) const;

 private:
  Kind kind_;
};

/// The player's place on a track, worked out when the experience has changed.
class LevelOnTrack : public LevelTrack {
 public:
  using LevelTrack::LevelTrack;
  std::int32_t Level(std::int64_t xp) const;

 private:
  mutable std::int64_t xp_ = -1;
  mutable std::int32_t level_ = -1;
};

constexpr LevelTrack AccountLevels{LevelTrack::Kind::Account};
constexpr LevelTrack VIPLevels{LevelTrack::Kind::VIP};
constexpr LevelTrack CorvaneRaidVIPLevels{LevelTrack::Kind::CorvaneRaidVIP};

/// How many airships a player of that level has.
std::int32_t AirshipForLevel(std::int32_t accountLevel);

// Kept on the device, for the login that does not know the player yet.
std::int32_t LastKnownClientCachedAccountLevel();
void SetLastKnownClientCachedAccountLevel(std::int32_t level);
bool DoNotOfferEnablingFullDownloadsAgain();
void SetDoNotOfferEnablingFullDownloadsAgain(bool declined);

}  // namespace corvane
