#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "account/FeatureManager.h"
#include "foundation/DateTime.h"

namespace corvane {

/// The community's ratings of a hero. Rating levels have the server's names.
struct HeroRating {
  std::int32_t highRatingCount = 0;
  std::int32_t midRatingCount = 0;
  std::int32_t lowRatingCount = 0;
  DateTime timestamp;  ///< unset if the ratings must be loaded again

  static constexpr std::int32_t lowThreshold = 3;  ///< ratings with this many votes or fewer are not shown
  std::int32_t GetRatingCount() const { return highRatingCount + midRatingCount + lowRatingCount; }
  bool IsTelling() const { return GetRatingCount() > lowThreshold; }
  void IncrementRating(std::string_view level, std::int32_t increment);
};

/// The player's ratings of heroes, and those of the community.
class HeroRatingManager final : public FeatureManager {
 public:
  explicit HeroRatingManager(ClientAccountData&) {}
  void LocalPlayerDidLogin() override;

  /// Returns an empty text if the player has not rated the hero.
  std::string GetPlayerRatingForHero(std::string_view xmlName) const;
  /// Uses ratings of the last minutes without asking the server. Passes null if the server does not answer.
  void GetCommunityRatingForHero(const std::string& xmlName, std::function<void(const HeroRating* rating)> callback);
  /// Tells the player about errors.
  void ReportRating(const std::string& xmlName, const std::string& rating, std::function<void(bool success)> callback);

 private:
  std::map<std::string, HeroRating, std::less<>> heroRatings_;         // by name of the hero
  std::map<std::string, std::string, std::less<>> playerHeroRatings_;  // by key for votes, which includes the version
};

}  // namespace corvane
