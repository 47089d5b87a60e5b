#include "features/summon/PossiblitiesCarousel.h"

#include "account/ClientAccountData.h"
#include "battle/units/Character.h"
#include "engine/Driver.h"
#include "features/store/StoreManager.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "ui/controls/SafeSetActive.h"
#include "ui/heroes/CharacterPortraitContainer.h"

namespace corvane {

void PossiblitiesCarousel::Bind(engine::Binding& bind) {
  bind("portraitTemplate", portraitTemplate_);
  bind("heroesRoot", heroesRoot_);
  bind.Value("portraitSpacing", portraitSpacing_, 110.0f);
  bind.Value("portraitCount", portraitCount_, 9);
  bind.Value("scrollSpeedInPixelsPerSec", scrollSpeed_, 60.0f);
}

void PossiblitiesCarousel::MakePortraits() {
  while (std::ssize(places_) < portraitCount_) {
    places_.push_back({&portraitTemplate_.Copy(heroesRoot_.Get())});
    places_.back().portrait->Object().SetActive(true);
  }
}

void PossiblitiesCarousel::ShowForOffer(const std::string& offerID) {
  const GameData& data = GameData::Current();
  const std::string* group = data.summonCarouselHeroes.Find(offerID);
  const std::vector<std::string>* heroes = group ? data.heroGroups.Find(*group) : nullptr;
  SafeSetActive(heroesRoot_, heroes && !heroes->empty());
  if (!heroes || heroes->empty()) return;
  MakePortraits();
  isPaused_ = false;
  characters_.clear();
  for (const std::string& key : *heroes)
    if (auto hero = Character::FromHeroKey(key)) characters_.push_back(std::move(hero));
  const float left = static_cast<float>(-portraitCount_) * portraitSpacing_ / 2;
  for (std::size_t i = 0; i < places_.size(); ++i) {
    places_[i].carouselIndex = static_cast<std::ptrdiff_t>(i);
    places_[i].x = left + (static_cast<float>(i) + 0.5f) * portraitSpacing_;
    UpdateCharacter(places_[i]);
  }
  MoveHeroes(0);
}

void PossiblitiesCarousel::UpdateCharacter(const Place& place) {
  const auto count = std::ssize(characters_);
  if (count > 0)
    place.portrait->setCharacter(characters_[static_cast<std::size_t>((place.carouselIndex % count + count) % count)]);
}

void PossiblitiesCarousel::OnStep() {
  if (heroesRoot_->ActiveSelf() && !isPaused_)
    MoveHeroes(-scrollSpeed_ * static_cast<float>(engine::Driver::Current().DeltaTime()));
}

void PossiblitiesCarousel::OnDrag(const engine::PointerEvent& event) { MoveHeroes(event.delta.x); }

void PossiblitiesCarousel::MoveHeroes(float movement) {
  const auto round = static_cast<float>(portraitCount_) * portraitSpacing_;
  const float edge = round / 2;
  for (Place& place : places_) {
    place.x += movement;
    const int turn = movement < 0 && place.x < -edge ? 1 : movement > 0 && place.x > edge ? -1 : 0;
    if (turn != 0) {
      place.carouselIndex += turn * portraitCount_;
      place.x += static_cast<float>(turn) * round;
      UpdateCharacter(place);
    }
    place.portrait->Object().SetPosition({place.x, 0});
  }
}

// --- number of summons ---

void SummonCountControl::Bind(engine::Binding& bind) {
  CountControl::Bind(bind);
  bind.Value("itemNames", itemNames_, "");
  bind.Value("itemPrefix", itemPrefix_, "");
  bind.Value("prefixOmission", prefixOmission_, "basic");
}

std::int32_t SummonCountControl::GetCount() {
  if (!Session::Current().HasLocalPlayer()) return 0;
  const auto& balances = LocalPlayer().currency;
  const auto& store = LocalPlayer().Get<StoreManager>();
  std::int64_t count = 0;
  for (const std::string_view name : Split(itemNames_, ',')) count += balances.getCurrency(name);
  if (!store.HasAvailableOffers() || itemPrefix_.empty())
    return static_cast<std::int32_t>(std::min<std::int64_t>(count, INT32_MAX));
  for (const auto& [key, currency] : GameData::Current().currencyData)
    for (const std::string_view prefix : Split(itemPrefix_, '|')) {
      if (!std::string_view(key).starts_with(prefix) || std::string_view(key).find(prefixOmission_) != key.npos)
        continue;
      const std::int64_t balance = balances.getCurrency(key);
      const std::string offerID = "summon_" + std::string(key);
      if (balance <= 0 || !store.IsStoreOfferPurchasable(offerID, true)) continue;
      for (const QxCurrency_Pair& pair : store.GetStoreOfferForOfferID(offerID)->price.currencyPairs)
        if (pair.currencyKey == key && balance >= pair.currencyAmount) ++count;
    }
  return static_cast<std::int32_t>(std::min<std::int64_t>(count, INT32_MAX));
}

}  // namespace corvane
