#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "account/FeatureManager.h"
#include "foundation/DateTime.h"

namespace corvane {

/// What the players think of a hero. Levels go by the names that the server has for them.
struct HeroRating {
  std::int32_t highRatingCount = 0;
  std::int32_t midRatingCount = 0;
  std::int32_t lowRatingCount = 0;
  DateTime timestamp;  ///< unset: to be asked for anew

  static constexpr std::int32_t lowThreshold = 3;  ///< so few votes say nothing
  std::int32_t GetRatingCount() const { return highRatingCount + midRatingCount + lowRatingCount; }
  bool IsTelling() const { return GetRatingCount() > lowThreshold; }
  void IncrementRating(std::string_view level, std::int32_t increment);
};

/// The player's own opinions of heroes, and those of all players.
class HeroRatingManager final : public FeatureManager {
 public:
  explicit HeroRatingManager(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;

  /// Empty when there is none.
  std::string GetPlayerRatingForHero(std::string_view xmlName) const;
  /// Calls back at once when they were asked for lately. Null when the server does not say.
  void GetCommunityRatingForHero(const std::string& xmlName, std::function<void(const HeroRating* rating)> callback);
  /// A failure is shown to the player.
  void ReportRating(const std::string& xmlName, const std::string& rating, std::function<void(bool success)> callback);

 private:
  std::map<std::string, HeroRating, std::less<>> heroRatings_;         // by the names of heroes
  std::map<std::string, std::string, std::less<>> playerHeroRatings_;  // by the names that count for votes
};

}  // namespace corvane
