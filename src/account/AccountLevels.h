#pragma once

#include <cstdint>

namespace corvane {

/// A kind of level with its table of required experience.
class LevelTrack {
 public:
  enum class Kind { Account, VIP, CorvaneRaidVIP };
  explicit constexpr LevelTrack(Kind kind) : kind_(kind) {}

  std::int32_t MaximumLevel() const;
  /// Returns 0 for levels below 1, and an unreachable number for levels above the maximum.
  std::int32_t XPForLevel(std::int32_t level) const;
  std::int32_t LevelForXP(std::int64_t xp) const;
  /// Returns the progress to the next level from 0 to 1. For both kinds of VIP it starts at 0 experience instead of the
  /// current level.
  float PercentTowardsNextLevel(std::int64_t xp) const;

 private:
  Kind kind_;
};

/// Calculates the level again only if the experience has changed.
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

/// Returns the number of airships at a level.
std::int32_t AirshipForLevel(std::int32_t accountLevel);

// Stored on the device for the start of the login, when the player is still unknown.
std::int32_t LastKnownClientCachedAccountLevel();
void SetLastKnownClientCachedAccountLevel(std::int32_t level);
bool DoNotOfferEnablingFullDownloadsAgain();
void SetDoNotOfferEnablingFullDownloadsAgain(bool declined);

}  // namespace corvane
