#include "features/heroes/BarracksManager.h"

#include <algorithm>

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "battle/units/Character.h"
#include "features/heroes/CommanderSkillsWalletManager.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "protocol/hero.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

HeroBarracksType GetBarracksType(const Character& hero) {
  return hero.IsSpiritHero() ? HeroBarracksType::SE : HeroBarracksType::RGBOC;
}

void BarracksManager::ShowBarracks(const QxGukey& player) {
  // Commander skills change the stats of the heroes, so load them first.
  Services::Get<CommanderSkillsWalletManager>().RequestSkillWalletForKesplayer(
      player, Bound(this, [this, player](const auto*) { LoadBarracks(player, true); }));
}

void BarracksManager::LoadBarracks(bool showBarracks) { LoadBarracks(LocalPlayer().KesplayerGukey(), showBarracks); }

void BarracksManager::LoadBarracks(const QxGukey& player, bool showBarracks) {
  ResetHeroes();
  playerInView_ = player;
  GetAllHeroesFromUserGukey(player, [this, player, showBarracks](const Heroes& heroes) {
    if (playerInView_ != player) return;  // another player is in view by now
    for (Heroes& its : heroes_) its.clear();
    for (const auto& hero : heroes) heroes_[static_cast<std::size_t>(GetBarracksType(*hero))].push_back(hero);
    if (showBarracks) ScreenDirector::Director().PushScreenWithKey("Barracks");
  });
}

void BarracksManager::GetAllHeroesFromUserGukey(const QxGukey& player, std::function<void(Heroes)> callback) {
  if (player == LocalPlayer().KesplayerGukey()) return callback(LocalPlayer().getAllHeroes());

  GlobalDataCache::getPlayerData({player.ToString()},
                                 Bound(this,
                                       [this, player](bool, const auto& summaries) {
                                         if (player == playerInView_ && !summaries.empty() && summaries[0])
                                           playerName_ = summaries[0]->accountName;
                                       }),
                                 TapShieldType::Show);
  QxHero_GetHeroListRequest request;
  request.playerGukey = player;
  AskAcrossReconnects(*this, std::move(request), {},
                      [callback = std::move(callback)](ResponseResult result, QxHero_GetHeroListResponse* response) {
                        if (!response || !response->success) return TellFailure(result, response);
                        Heroes heroes;
                        for (const QxItem_PlatformHeroItem& record : response->platformHeroes)
                          if (auto hero = GlobalDataCache::characterFromPlatformItem(record, true))
                            heroes.push_back(std::move(hero));
                        callback(std::move(heroes));
                      });
}

BarracksManager::Heroes BarracksManager::GetHeroesInBarracks(ElementType element) const {
  if (element == ElementType::None) return GetHeroesInBarracks(HeroBarracksType::RGBOC);
  Heroes heroes = GetHeroesInBarracks(HeroBarracksType::SE);
  std::erase_if(heroes, [element](const auto& hero) { return hero->Element != element; });
  return heroes;
}

bool BarracksManager::ViewingLocalPlayer() const { return playerInView_ == LocalPlayer().KesplayerGukey(); }

std::int32_t BarracksManager::GetHeroLimit(HeroBarracksType type) {
  return LocalPlayer().GetInventoryData().GetInventoryLimit(
      type == HeroBarracksType::RGBOC ? QxItem_InventoryType::HeroRegular : QxItem_InventoryType::HeroShadowEthereal);
}

std::int32_t BarracksManager::GetInactiveHeroLimit(HeroBarracksType type) {
  return LocalPlayer().GetInventoryData().GetInventoryLimit(type == HeroBarracksType::RGBOC
                                                                ? QxItem_InventoryType::HeroRegularInactive
                                                                : QxItem_InventoryType::HeroShadowEtherealInactive);
}

void BarracksManager::ResetHeroes() {
  playerName_.clear();
  for (Heroes& its : heroes_) its.clear();
  playerInView_ = {};
}

}  // namespace corvane
