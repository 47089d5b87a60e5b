#include "features/summon/SummonScreenController.h"

#include <algorithm>

#include "account/ClientAccountData.h"
#include "account/events.h"
#include "assets/SpriteLoaderManager.h"
#include "battle/units/Character.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/heroes/HeroViewer.h"
#include "features/heroes/events.h"
#include "features/inventory/BuyInventoryCapacityDialogPresenter.h"
#include "features/summon/PossiblitiesCarousel.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "protocol/hero.h"
#include "protocol/store.h"
#include "ui/RunningTutorials.h"
#include "ui/SoundManager.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"
#include "ui/heroes/StarWidget.h"
#include "ui/texts/TextLabelExtensions.h"

namespace corvane {
namespace {

using enum QxItem_InventoryType;

bool IsNow(const Row& row) {
  const std::string timespans = row.GetOr("timespan", "");
  return AreAnyTimesWithinTimespan(timespans, false);
}

bool Lists(const std::string& group, const std::string& heroKey) {
  const std::vector<std::string>* heroes = GameData::Current().heroGroups.Find(group);
  return heroes && std::ranges::count(*heroes, heroKey) > 0;
}

/// Returns the text for friends, or an empty text for ordinary heroes.
std::string NewsOf(const Character& hero) {
  constexpr const char* plain = "chatformat_specialevent_summon";
  const GameData& data = GameData::Current();
  for (const auto& [group, heroes] : data.heroGroups) {
    const Row row = data.heroGroupData[group];
    if (!Lists(group, hero.BaseXMLName) || (!row.GetOr("timespan", "").empty() && !IsNow(row))) continue;
    const std::int32_t needed = row.GetOr("starRequirement", -1);
    const std::string suffix = row.GetOr("chatEventSuffix", "");
    if (needed >= 0 && hero.Stars >= needed) return suffix.empty() ? plain : plain + ('_' + suffix);
    break;  // only the first active group counts
  }
  const std::int32_t threshold = data.gameDefs.GetOr("chatEvent_summoningStarsThreshold", 5);
  return hero.Stars >= threshold && hero.IsUsableInCombat() ? plain : "";
}

}  // namespace

void SummonScreenController::Bind(engine::Binding& bind) {
  SummonScreenBase::Bind(bind);
  using enum engine::Need;
  bind("heroViewer", heroViewer_);
  bind("carousel", carousel_, Optional);
  bind("resultsPanel", resultsPanel_, Optional);
  bind("heroInfo", heroInfo_, Optional);
  bind("waiting", waiting_, Optional);
  bind("normalHeroCountText", normalHeroCountText_, Optional);
  bind("shadowEtherealHeroCountText", shadowEtherealHeroCountText_, Optional);
  bind("heroNameText", heroNameText_, Optional);
  bind("bannerText", bannerText_, Optional);
  bind("bannerSubtitleText", bannerSubtitleText_, Optional);
  bind("heroFactor", heroFactor_, Optional);
  bind("elementLights", elementLights_, Optional);
  bind("stars", stars_, Optional);
}

void SummonScreenController::WithRoom(std::function<void()> summon) {
  using Room = BuyInventoryCapacityDialogPresenter;
  const auto check = [](QxItem_InventoryType type, std::function<void()> then) {
    Room::ConsiderPresentBuyInventoryDialog(type, 1, then, nullptr);
  };
  const QxItem_InventoryType type = itemsPanel->GetSummonOfferInventoryType();
  if (type != Hero) return check(type, std::move(summon));
  // The offer can give both kinds of heroes.
  check(HeroShadowEthereal, [check, summon = std::move(summon)] { check(HeroRegular, summon); });
}

void SummonScreenController::ShowCounts() {
  const InventoryData& room = LocalPlayer().GetInventoryData();
  const auto show = [&](const auto& text, const char* key, QxItem_InventoryType type) {
    const std::int32_t limit = room.GetInventoryLimit(type);
    SafeSetActive(text, limit != InventoryData::UNLIMITED);
    NullSafeSetTextFromLoc(text, key, {room.GetCurrentNumItems(type), limit});
  };
  show(normalHeroCountText_, "summon_rgboc_hero_count", HeroRegular);
  show(shadowEtherealHeroCountText_, "summon_se_hero_count", HeroShadowEthereal);
}

void SummonScreenController::HideResults() {
  reveal_.Stop();
  heroViewer_->SetHero(nullptr);
  SafeSetActive(resultsPanel_, false);
  SafeSetActive(waiting_, true);
  for (engine::SceneObject* light : elementLights_ ? elementLights_->Children() : std::vector<engine::SceneObject*>())
    light->SetActive(false);
}

void SummonScreenController::OnOfferSelected() {
  if (carousel_) carousel_->ShowForOffer(itemsPanel->GetSummonOfferId());
}

void SummonScreenController::Reveal(const QxStore_PurchaseOfferResponse& response, std::function<void()> onDone) {
  Heroes heroes;
  std::vector<std::string> keys;
  bool isSpecial = false;
  // A tutorial can define a hero, but the player must see the actual result.
  const std::string& named = tutorialFakeSummonHeroID;
  const bool isAsNamed = !named.empty() && std::ranges::all_of(response.rewards.heroRewards, [&](const auto& record) {
    return record.heroKey == named;
  });
  if (!named.empty()) keys.push_back(named);  // its script waits for this hero
  if (const auto hero = isAsNamed ? Character::FromHeroKey(named) : nullptr) {
    heroes.push_back(hero);
    isSpecial = hero->Stars >= GameData::Current().gameDefs.GetOr("chatEvent_summoningStarsThreshold", 5);
  }
  for (const QxItem_HeroItem& record : response.rewards.heroRewards) {
    const auto hero = isAsNamed ? nullptr : Character::fromInventoryItem(record);
    if (!hero) continue;
    heroes.push_back(hero);
    keys.push_back(record.heroKey);
    const std::string news = NewsOf(*hero);
    if (news.empty()) continue;
    isSpecial = true;
    EventManager::Fire(HeroNews(HeroNews::Kind::Summoned, hero, news));
  }
  std::ranges::stable_sort(heroes, {}, [](const auto& hero) { return hero->Stars; });
  const auto onSeen = [keys, onDone = std::move(onDone)] {
    onDone();
    for (const std::string& key : keys) EventManager::Fire(TutorialSignal(TutorialSignal::Kind::HeroSummon, key));
  };
  reveal_ = Run(ShowHeroes(std::move(heroes), isSpecial, onSeen));
}

engine::Routine SummonScreenController::ShowHeroes(Heroes heroes, bool isSpecial, std::function<void()> onDone) {
  SafeSetActive(waiting_, false);
  if (carousel_) carousel_->ShowForOffer({});
  if (heroes.size() == 1 && heroes.front()->NaturalStars > 3 && elementLights_) {
    // The lights have the colour of the hero's element.
    engine::SceneObject* light = elementLights_->Find(convertToString(heroes.front()->Element, elementNames));
    if (light) light->SetActive(true);
    co_await engine::Seconds(0.8f);
  }
  for (bool isFirst = true; !heroes.empty(); isFirst = false) {
    if (!isFirst) co_await engine::Seconds(1);
    const auto hero = heroes.front();
    heroes.pop_front();
    SafeSetActive(resultsPanel_, true);
    SafeSetActive(heroInfo_, false);
    heroViewer_->setPlayOnCelebrate(heroes.empty());
    heroViewer_->SetHero(hero, true, Bound(this, [this, hero, isSpecial] { ShowHero(hero, isSpecial); }));
    do co_await engine::NextFrame();
    while (heroViewer_->IsLoadingHero());
  }
  co_await engine::Seconds(1);
  onDone();
}

void SummonScreenController::ShowHero(const std::shared_ptr<Character>& hero, bool isSpecial) {
  if (SoundManager::instance) SoundManager::instance->PlaySFX(SoundManager::UI_SFX_BUNDLE, "ui_summon");
  PlayEffect(isSpecial ? "summon_burst_sp" : "summon_burst");
  SafeSetActive(heroInfo_, true);
  NullSafeSetText(heroNameText_, hero->LocalizedName());
  SafeSetSpriteAsync(heroFactor_, "shared-dynamic", "icon" + std::string(convertToString(hero->Element, elementNames)));
  if (stars_) stars_->SetEntity(*hero);
  ShowBanner(*hero);
}

void SummonScreenController::ShowBanner(const Character& hero) {
  std::string text = "summoning_banner_" + std::to_string(hero.Stars), subtitle;
  for (const Row row : GameData::Current().summoningTextOverrides)
    if (IsNow(row) && Lists(row.GetOr("heroGroup", ""), hero.XmlName())) {
      text = row.GetOr("bannerTextOverride", "");
      subtitle = row.GetOr("bannerSubtextOverride", "");
      break;
    }
  NullSafeSetTextFromLoc(bannerText_, text);
  NullSafeSetTextFromLoc(bannerSubtitleText_, subtitle);
  SafeSetActive(bannerSubtitleText_, !subtitle.empty());
}

}  // namespace corvane
