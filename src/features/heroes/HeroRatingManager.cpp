/*
 * Keeps two caches of hero votes: the player's own, filled at login and after each accepted vote,
 * and the community's counts, loaded when a caller asks for them. Own votes are stored under
 * KeyOf, so a new rating version makes a hero count as not yet rated, while the community's counts
 * are stored under the plain name. ReportRating updates the own vote and any loaded counts before
 * it calls back, so the callback can read the new state at once.
 */
#include "features/heroes/HeroRatingManager.h"

#include <algorithm>

#include "gamedata/HeroLookups.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"
#include "protocol/leaderboard.h"
#include "session/Dialogs.h"

namespace corvane {
namespace {

constexpr double expirationSeconds = 600;

/// The key for votes. It contains a version, since players rate a hero again after big changes.
std::string KeyOf(std::string_view xmlName) {
  // An unknown hero or one without a version keeps the plain name; "ann" with version "2" gives
  // "ann:2".
  const HeroData* hero = FindHero(xmlName);
  std::string key(xmlName);
  if (hero && !hero->ratingVersion.empty()) key += ':' + hero->ratingVersion;
  return key;
}

}  // namespace

void HeroRating::IncrementRating(std::string_view level, std::int32_t increment) {
  // Counts stop at zero, so taking a vote from a count of 0 leaves 0.
  const auto add = [&](std::int32_t& count) { count = std::max(count + increment, 0); };
  if (level == QxLeaderboard_Definitions::GLOBAL_HIGH_HERO_RATINGS) add(highRatingCount);
  if (level == QxLeaderboard_Definitions::GLOBAL_MID_HERO_RATINGS) add(midRatingCount);
  if (level == QxLeaderboard_Definitions::GLOBAL_LOW_HERO_RATINGS) add(lowRatingCount);
}

void HeroRatingManager::LocalPlayerDidLogin() {
  CommsManager::Instance().Request(
      QxHero_GetPlayerHeroRatingsRequest(), {.shield = TapShieldType::None},
      Bound(this, [this](ResponseResult result, QxHero_GetPlayerHeroRatingsResponse* response) {
        if (result == ResponseResult::FAILURE) Dialogs::Current().PresentBasicConnectionErrorDialog("");
        if (!response || !response->success) return;
        // Names and ratings arrive as parallel lists. The shorter one sets the limit, so 5 names
        // with 4 ratings give 4 pairs and no read past the end.
        const std::size_t count = std::min(response->ratedHeroes.size(), response->heroRatings.size());
        for (std::size_t i = 0; i < count; ++i) playerHeroRatings_[response->ratedHeroes[i]] = response->heroRatings[i];
      }));
}

std::string HeroRatingManager::GetPlayerRatingForHero(std::string_view xmlName) const {
  const auto own = playerHeroRatings_.find(KeyOf(xmlName));
  return own == playerHeroRatings_.end() ? std::string() : own->second;
}

void HeroRatingManager::GetCommunityRatingForHero(const std::string& xmlName,
                                                  std::function<void(const HeroRating*)> callback) {
  const auto known = heroRatings_.find(xmlName);
  // An entry needs a timestamp and an age below 600 seconds: at 599 it is reused, at 600 the
  // server is asked again. On reuse the callback runs before this method returns, so callers must
  // be prepared for that.
  if (known != heroRatings_.end() && known->second.timestamp != DateTime() &&
      ClientTime::CurrentTime() - known->second.timestamp < TimeSpan::FromSeconds(expirationSeconds))
    return callback(&known->second);
  QxHero_GetHeroRatingRequest request;
  request.xmlName = xmlName;
  request.key = KeyOf(xmlName);
  CommsManager::Instance().Request(
      std::move(request), {.shield = TapShieldType::None},
      Bound(this, [this, xmlName, callback = std::move(callback)](ResponseResult,
                                                                  QxHero_GetHeroRatingResponse* response) {
        if (!response || !response->success) return callback(nullptr);
        HeroRating& rating = heroRatings_[xmlName];
        // The empty last field unsets the timestamp, which is set again only for more than 3
        // votes. Counts of 2, 1, 0 are therefore requested again next time, while 2, 1, 1 are
        // kept.
        rating = {
            response->rating.highRatingCount, response->rating.midRatingCount, response->rating.lowRatingCount, {}};
        if (rating.IsTelling()) rating.timestamp = ClientTime::CurrentTime();
        callback(&rating);
      }));
}

void HeroRatingManager::ReportRating(const std::string& xmlName, const std::string& rating,
                                     std::function<void(bool)> callback) {
  const std::string key = KeyOf(xmlName);
  // An unchanged rating counts as success and sends nothing.
  if (GetPlayerRatingForHero(xmlName) == rating) return callback(true);
  QxHero_ReportHeroRatingRequest request;
  request.xmlName = xmlName;
  request.key = key;
  request.rating = rating;
  CommsManager::Instance().Request(std::move(request), {},
                                   Bound(this, [this, xmlName, key, rating, callback = std::move(callback)](
                                                   ResponseResult result, QxHero_ReportHeroRatingResponse* response) {
                                     // A cancelled request ends here without calling the callback.
                                     if (result == ResponseResult::CANCELLED) return;
                                     if (!response || !response->success) {
                                       Dialogs::Current().PresentMessage("heroRating_error",
                                                                         "heroRating_unableToUpdateRating");
                                       return callback(false);
                                     }
                                     // A reference to the stored vote, which must hold the old
                                     // rating until the counts have been moved. Changing from high
                                     // to low turns loaded counts of 5, 2, 1 into 4, 2, 2.
                                     std::string& own = playerHeroRatings_[key];
                                     if (const auto known = heroRatings_.find(xmlName); known != heroRatings_.end()) {
                                       known->second.IncrementRating(own, -1);
                                       known->second.IncrementRating(rating, 1);
                                     }
                                     own = rating;
                                     callback(true);
                                   }));
}

}  // namespace corvane
