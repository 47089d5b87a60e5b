#include "protocol/hero.h"

#include "gamedata/RewardTexts.h"
#include "realm/answers/Answers.h"
#include "realm/answers/Timespans.h"
#include "realm/game/GameServer.h"
#include "realm/game/QuestLog.h"

namespace corvane::realm {
namespace {

/// Of a step, of which the first is the hero's own ascension.
std::vector<QxCurrency_Pair> AscensionPrice(const GameData& data, const HeroData& kind, std::size_t step) {
  const Rows steps = data.statAscensionCosts.Find(kind.ascensionCostTable);
  if (step >= steps.Size()) throw Refusal("label_error");
  const bool isSale = IsOpen(data.gameDefs.GetOr("ascension_sale_timespans", ""), Clock::UtcNow());
  return getCurrencyPairsFromString(steps[step].Get<std::string>(isSale ? "saleCost" : "cost"));
}

void Ascend(Player& player, QxItem_HeroItem& hero) {
  const HeroData& kind = player.Data().heroData[hero.heroKey];
  if (hero.isAscended || kind.ascendedXmlName.empty()) throw Refusal("label_error");
  player.Pay(AscensionPrice(player.Data(), kind, 0));
  hero.isAscended = true;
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

}  // namespace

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
}

}  // namespace corvane::realm
