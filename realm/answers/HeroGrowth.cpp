#include "realm/answers/HeroGrowth.h"

#include "foundation/Numbers.h"
#include "gamedata/GameData.h"
#include "gamedata/RewardTexts.h"
#include "protocol/hero.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Regions.h"
#include "realm/answers/Timespans.h"
#include "realm/game/Collection.h"
#include "realm/game/GameServer.h"
#include "realm/game/NewItems.h"
#include "realm/game/Offers.h"
#include "realm/game/QuestLog.h"
#include "realm/game/Storage.h"

namespace corvane::realm {
namespace {

/// Returns the price of an ascension step. The first step is the ascension itself.
std::vector<QxCurrency_Pair> AscensionPrice(const GameData& data, const HeroData& kind, std::size_t step) {
  const Rows steps = data.statAscensionCosts.Find(kind.ascensionCostTable);
  if (step >= steps.Size()) throw Refusal("label_error");
  const bool isSale = IsOpen(data.gameDefs.GetOr("ascension_sale_timespans", ""), Now());
  return getCurrencyPairsFromString(steps[step].Get<std::string>(isSale ? "saleCost" : "cost"));
}

void Ascend(Player& player, QxItem_HeroItem& hero) {
  const HeroData& kind = player.Data().heroData[hero.heroKey];
  if (hero.isAscended || kind.ascendedXmlName.empty()) throw Refusal("label_error");
  player.Pay(AscensionPrice(player.Data(), kind, 0));
  hero.isAscended = true;
  player.Of<Collection>().Add(player.Data(), hero);
  player.Changed(hero);
  Score(player, QxQuest_ObjectiveType::HeroAscend, hero.heroKey);
}

void AscendStat(Player& player, QxItem_HeroItem& hero, const std::string& stat) {
  auto& counts = hero.statAscensionCount;
  const auto known = std::ranges::find(counts, stat, &QxFloatProperty::key);
  const float count = known == counts.end() ? 0 : known->value;
  if (!hero.isAscended || count >= player.Perk(QxAccount_PerkType::MaxAscensionLevel)) throw Refusal("label_error");
  player.Pay(AscensionPrice(player.Data(), player.Data().heroData[hero.heroKey], static_cast<std::size_t>(count) + 1));
  QxFloatProperty& risen = known == counts.end() ? counts.emplace_back() : *known;
  risen.key = stat;
  risen.value = count + 1;
  player.Changed(hero);
  Score(player, QxQuest_ObjectiveType::HeroAscendStat, hero.heroKey);
}

/// Returns the experience that a consumed hero gives to the target.
std::int64_t Lesson(const Player& player, const QxItem_HeroItem& material, const QxItem_HeroItem& target) {
  const GameData& data = player.Data();
  const HeroData& kind = data.heroData[material.heroKey];
  const Row level =
      data.heroLevelsData.At(std::to_string(material.stars) + '_' + std::to_string(LevelOf(data, material)));
  const float bonus = static_cast<float>(player.Perk(QxAccount_PerkType::FusionXPIncrease));
  std::int32_t xp = RoundToInt32(((material.isAscended ? kind.ascendedFusionXpBonus : kind.fusionXpBonus) + bonus) *
                                 level.GetOr("sacrificeXp", 0.0f));
  if (kind.isXpHero && kind.element == data.heroData[target.heroKey].element)
    xp = RoundToInt32(static_cast<float>(xp) * data.gameDefs.Get<float>("sameElementNonBattleHeroFusionBonus"));
  return xp;
}

/// Adds an upgrade to the first ability that is not at its maximum.
void Skill(const GameData& data, QxItem_HeroItem& hero) {
  const HeroData& kind = data.heroData[hero.heroKey];
  const auto& most = hero.isAscended ? kind.abilityUpgradesAscended : kind.abilityUpgrades;
  for (std::size_t i = 0; i + 1 < most.size() && i < hero.abilityUpgradeCount.size(); ++i)
    if (hero.abilityUpgradeCount[i] < most[i + 1]) return ++hero.abilityUpgradeCount[i], void();
}

QxHero_FusionResponse Train(const QxHero_FusionRequest& ask, Player& player) {
  const GameData& data = player.Data();
  QxItem_HeroItem hero = player.Hero(ask.targetHeroId);
  if (ask.heroIds.empty()) throw Refusal("label_error");
  CheckMaterials(player, hero, ask.heroIds);
  std::vector<QxCurrency_Pair> price;
  QxHero_FusionResponse answer;
  std::int64_t rankXP = 0;
  for (const QxGukey& id : ask.heroIds) {
    const QxItem_HeroItem& material = player.Hero(id);
    const Offer offer = FindOffer(data, "train_target_" + std::to_string(hero.stars) + "star_material_" +
                                            std::to_string(material.stars) + "star");
    price.insert(price.end(), offer.price.begin(), offer.price.end());
    answer.totalXP += Lesson(player, material, hero);
    const HeroData& kind = data.heroData[material.heroKey];
    if (kind.isRankXpHero) rankXP += kind.rankXp;
    if (kind.isSkillHero || kind.archetype == data.heroData[hero.heroKey].archetype) Skill(data, hero);
  }
  const bool isReadyForRanks = hero.rank > 1 || (hero.stars >= 6 && LevelOf(data, hero) >= 60);
  if (rankXP > 0 && !isReadyForRanks) throw Refusal("label_error");
  player.Pay(price);
  hero.rankXP = std::min(hero.rankXP + rankXP, std::max(hero.rankXP, MostRankXP(data, hero)));
  hero.xp = std::min(hero.xp + answer.totalXP, std::max(hero.xp, HeroXp(data, hero.stars, hero.stars * 10)));
  player.Remove(ask.heroIds);
  player.Changed(player.Hero(hero.uniqueID) = hero);
  Score(player, QxQuest_ObjectiveType::HeroFuse, hero.heroKey);
  return answer;
}

QxHero_EvolveResponse Evolve(const QxHero_EvolveRequest& ask, Player& player) {
  const GameData& data = player.Data();
  QxItem_HeroItem hero = player.Hero(ask.targetHeroId);
  CheckMaterials(player, hero, ask.heroIds);
  const auto fits = [&](const QxGukey& id) {
    const QxItem_HeroItem& material = player.Hero(id);
    const HeroData& kind = data.heroData[material.heroKey];
    return material.stars == hero.stars && !kind.isXpHero && !kind.isSkillHero && !kind.isRankHero;
  };
  if (hero.stars >= 6 || LevelOf(data, hero) < hero.stars * 10 || std::ssize(ask.heroIds) != hero.stars ||
      !std::ranges::all_of(ask.heroIds, fits))
    throw Refusal("fusion_evolution_insufficient_materials");
  const Row stars = data.heroStarsData[static_cast<std::size_t>(hero.stars)];
  player.Pay(FindOffer(data, stars.Get<std::string>("evolutionOffer")).price);
  ++hero.stars;
  hero.xp = 0;
  player.Remove(ask.heroIds);
  player.Changed(player.Hero(hero.uniqueID) = hero);
  Score(player, QxQuest_ObjectiveType::HeroEvolve, hero.heroKey);
  Score(player, QxQuest_ObjectiveType::HeroEvolveTo, std::to_string(hero.stars));
  return {};
}

}  // namespace

void CheckMaterials(Player& player, const QxItem_HeroItem& target, const std::vector<QxGukey>& materials) {
  for (const QxGukey& id : materials)
    if (id == target.uniqueID || player.Hero(id).isLocked || std::ranges::count(materials, id) > 1)
      throw Refusal("label_error");
  if (AnyBusy(player, materials)) throw Refusal("label_error");
}

std::int32_t LevelOf(const GameData& data, const QxItem_HeroItem& hero) {
  std::int32_t level = 1;
  while (level < hero.stars * 10 && hero.xp >= HeroXp(data, hero.stars, level + 1)) ++level;
  return level;
}

std::int64_t MostRankXP(const GameData& data, const QxItem_HeroItem& hero) {
  const std::string stars = std::to_string(data.heroData[hero.heroKey].natStars);
  const Row rank = data.rankStatsData.Find("nat" + stars + "_r" + std::to_string(hero.rank));
  return rank ? rank.GetOr("maxRankXP", std::int64_t{0}) : 0;
}

void AnswerHeroGrowth(GameServer& server) {
  server.On<QxHero_LockHeroRequest>([](const QxHero_LockHeroRequest& ask, Player& player) {
    QxItem_HeroItem& hero = player.Hero(ask.heroID);
    hero.isLocked = ask.isLocked;
    player.Changed(hero);
    return QxHero_LockHeroResponse();
  });
  server.On<QxHero_DisableCommanderSkillRequest>([](const QxHero_DisableCommanderSkillRequest& ask, Player& player) {
    QxItem_HeroItem& hero = player.Hero(ask.heroID);
    hero.commanderSkillDisabled = ask.isDisabled;
    player.Changed(hero);
    return QxHero_DisableCommanderSkillResponse();
  });
  server.On<QxHero_ActivateRequest>([](const QxHero_ActivateRequest& ask, Player& player) {
    const auto stays = [&](const QxItem_HeroItem& hero) {
      return hero.isActive && !std::ranges::count(ask.heroIds, hero.uniqueID);
    };
    if (!ask.activate && std::ranges::none_of(player.heroes, stays)) throw Refusal("abandoned_barracks_message");
    if (AnyBusy(player, ask.heroIds)) throw Refusal("label_error");
    for (const QxGukey& id : ask.heroIds) player.Hero(id);  // throws before anything changes if one is missing
    if (!HasRoomForHeroes(player, ask.heroIds, ask.activate))
      throw Refusal(ask.activate ? "hero_inventory_full_title" : "inactive_hero_inventory_full_title");
    for (const QxGukey& id : ask.heroIds) {
      player.Hero(id).isActive = ask.activate;
      QxHero_ActivationStateChangedMessage message;
      message.heroID = id;
      message.activate = ask.activate;
      player.Push(message);
    }
    QxHero_ActivateResponse answer;
    answer.heroIds = ask.heroIds;
    answer.activate = ask.activate;
    return answer;
  });
  server.On<QxHero_AscendStatRequest>([](const QxHero_AscendStatRequest& ask, Player& player) {
    QxItem_HeroItem& hero = player.Hero(ask.heroId);
    if (ask.stat.empty())
      Ascend(player, hero);
    else
      AscendStat(player, hero, ask.stat);
    QxHero_AscendStatResponse answer;
    answer.hero = hero;
    return answer;
  });
  server.On<QxHero_FusionRequest>(Train);
  server.On<QxHero_EvolveRequest>(Evolve);
}

}  // namespace corvane::realm
