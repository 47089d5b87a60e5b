/*
 * Keeps two comma-delimited strings of hero names, one for collected heroes and one for those not
 * yet seen. Local additions are appended at once. Syncing, searching and marking a hero as seen
 * send a request instead, and a string is replaced only when the answer reports success, so a
 * failure leaves the last known names in place.
 */
#include "account/HeroCollection.h"

#include "account/AskAgain.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "net/CommsManager.h"
#include "protocol/hero.h"

namespace corvane {
namespace {

/// The list separates names with commas.
bool ListContains(const std::string& list, std::string_view xmlName) {
  // The commas around the name prevent partial matches: ",knight_water_a," does not contain
  // ",knight_water,".
  return list.find(',' + std::string(xmlName) + ',') != std::string::npos;
}
void Append(std::string& list, std::string_view xmlName) {
  // The first name also needs a comma in front, or ListContains would miss it: "knight" and then
  // "mage" give ",knight,mage,".
  if (list.empty()) list = ',';
  list.append(xmlName) += ',';
}

RequestOptions ShieldedWhen(bool somebodyWaits) {
  return {.shield = somebodyWaits ? TapShieldType::Show : TapShieldType::None};
}

}  // namespace

bool HeroCollection::isHeroInCollection(std::string_view xmlName) const {
  return ListContains(heroCollection_, xmlName);
}
bool HeroCollection::isHeroUnseen(std::string_view xmlName) const { return ListContains(unseenHeroes_, xmlName); }
std::int32_t HeroCollection::UnseenHeroesCount() const {
  return static_cast<std::int32_t>(Split(unseenHeroes_, ',').size());
}

void HeroCollection::addHeroToCollection(std::string_view xmlName, bool addToUnseenCollectionToo) {
  // A name with the suffix "_a" is looked up without it but stored in full. Unknown and
  // non-collectible heroes are ignored. Repeated names are not filtered out here, which is why
  // addPossibleHeroToCollection checks first.
  const std::string_view baseName = xmlName.ends_with("_a") ? xmlName.substr(0, xmlName.size() - 2) : xmlName;
  const HeroData* hero = GameData::Current().heroData.Find(baseName);
  if (!hero || !hero->isCollectible) return;
  Append(heroCollection_, xmlName);
  if (addToUnseenCollectionToo) Append(unseenHeroes_, xmlName);
}

void HeroCollection::addPossibleHeroToCollection(std::string_view xmlName) {
  if (!isHeroInCollection(xmlName)) addHeroToCollection(xmlName, true);
}

void HeroCollection::SetHeroSeen(const std::string& xmlName) {
  if (!isHeroUnseen(xmlName)) return;
  QxHero_SetHeroSeenRequest request;
  request.heroKey = xmlName;
  CommsManager::Instance().Request(std::move(request), {.shield = TapShieldType::None},
                                   Bound(this, [this](ResponseResult, QxHero_SetHeroSeenResponse* response) {
                                     // The hero stays unseen until the server's new list arrives.
                                     if (response && response->success)
                                       unseenHeroes_ = std::move(response->unseenHeroCollectionString);
                                   }));
}

void HeroCollection::SyncHeroCollectionInfo(std::function<void(bool success)> callback) {
  // Must be computed before the callback is moved into the lambda, because its state is
  // unspecified afterwards. The tap shield is shown only if a callback was given.
  const RequestOptions options = ShieldedWhen(callback != nullptr);
  AskAcrossReconnects(
      *this, QxHero_GetHeroCollectionRequest(), options,
      [this, callback = std::move(callback)](ResponseResult, QxHero_GetHeroCollectionResponse* response) {
        const bool success = response && response->success;
        if (success) {
          heroCollection_ = std::move(response->heroCollectionString);
          unseenHeroes_ = std::move(response->unseenHeroCollectionString);
        }
        if (callback) callback(success);
      });
}

void HeroCollection::SearchForNewHeroCollectionHeroes(
    std::function<void(bool success, std::int32_t newHeroes)> callback) {
  const RequestOptions options = ShieldedWhen(callback != nullptr);
  AskAcrossReconnects(
      *this, QxHero_SearchForNewHeroCollectionRequest(), options,
      [this, callback = std::move(callback)](ResponseResult, QxHero_SearchForNewHeroCollectionResponse* response) {
        const bool success = response && response->success;
        // This answer replaces only the collection; the unseen heroes stay as they are.
        if (success) heroCollection_ = std::move(response->heroCollectionString);
        if (callback) callback(success, success ? response->newHeroesFoundCount : 0);
      });
}

}  // namespace corvane
