#include "protocol/currency.h"
#include "gamedata/GameData.h"

#include <cmath>

#include "protocol/EnumNames.h"
#include "realm/answers/Answers.h"
#include "realm/game/GameServer.h"
#include "realm/game/QuestLog.h"

namespace corvane::realm {
namespace {

using Ticks = QxAccount_CurrencyLoginData;

template <class Message, auto date>
void TellTick(Player& player, DateTime lastTick) {
  Message message;
  message.*date = lastTick;
  player.Push(message);
}

/// Currencies that regenerate, with the names of their maximum and of their gain per minute.
constexpr struct {
  const char* key;
  const char* maximum;
  const char* perMinute;
  DateTime Ticks::*lastTick;
  void (*tell)(Player&, DateTime lastTick);
} growing[] = {
    {"energy", "MaxEnergy", "EnergyPerMin", &Ticks::lastEnergyTickDate,
     TellTick<QxCurrency_UpdateEnergyTimerMessage, &QxCurrency_UpdateEnergyTimerMessage::lastEnergyTickDate>},
    {"arena_energy", "MaxArenaTokens", "ArenaTokensPerMin", &Ticks::lastArenaKeyTickDate,
     TellTick<QxCurrency_UpdateArenaKeyTimerMessage, &QxCurrency_UpdateArenaKeyTimerMessage::lastArenaKeyTickDate>},
    {"temple_key", "MaxKeys", "TempleKeysPerMin", &Ticks::lastTempleKeyTickDate,
     TellTick<QxCurrency_UpdateTempleKeyTimerMessage, &QxCurrency_UpdateTempleKeyTimerMessage::lastTempleKeyTickDate>},
    {"guild_war_energy", "MaxGuildWarEnergy", "GuildWarEnergyPerMin", &Ticks::lastGuildWarEnergyTickDate,
     TellTick<QxCurrency_UpdateGuildWarEnergyTimerMessage,
              &QxCurrency_UpdateGuildWarEnergyTimerMessage::lastGuildWarEnergyTickDate>},
    {"hero_event_energy", "MaxHeroEventEnergy", "heroEventEnergyPerMin", &Ticks::lastHeroEventEnergyTickDate,
     TellTick<QxCurrency_UpdateHeroEventEnergyTimerMessage,
              &QxCurrency_UpdateHeroEventEnergyTimerMessage::lastHeroEventEnergyTickDate>},
    {"hero_vault_energy", "maxHeroVaultEnergy", "heroVaultEnergyPerMin", &Ticks::lastHeroVaultEnergyTickDate,
     TellTick<QxCurrency_UpdateHeroVaultEnergyTimerMessage,
              &QxCurrency_UpdateHeroVaultEnergyTimerMessage::lastHeroVaultEnergyTickDate>},
    {"dungeon_event_key", "maxDungeonEventKeys", "dungeonEventKeysPerMin", &Ticks::lastDungeonEventKeyTickDate,
     TellTick<QxCurrency_UpdateDungeonEventKeyTimerMessage,
              &QxCurrency_UpdateDungeonEventKeyTimerMessage::lastDungeonEventKeyTickDate>},
    {"coop_dungeon_energy", "maxCoopDungeonEnergy", "coopDungeonEnergyPerMin", &Ticks::lastCoopDungeonEnergyTickDate,
     TellTick<QxCurrency_UpdateCoopDungeonEnergyTimerMessage,
              &QxCurrency_UpdateCoopDungeonEnergyTimerMessage::lastCoopDungeonEnergyTickDate>},
};

constexpr double checkSeconds = 5;

/// Returns a bonus of the account, or the setting if there is none.
double RateOf(const Player& player, const char* name) {
  const auto perk = FindEnum<QxAccount_PerkType>(name);
  return perk ? player.Perk(*perk) : player.Data().gameDefs.Get<double>(name);
}

struct Growth {
  Ticks ticks;
  Fleeting<Ticks> told;  ///< what the client knows of them
  Fleeting<bool> watched;
};

/// Adds what has regenerated since the last call and informs the client.
void Grow(Player& player) {
  const DateTime now = Now();
  for (const auto& row : growing) {
    const auto maximum = static_cast<std::int64_t>(RateOf(player, row.maximum));
    const double perMinute = RateOf(player, row.perMinute);
    const TimeSpan tick = TimeSpan::FromSeconds(perMinute > 0 ? static_cast<std::int64_t>(60 / perMinute) : 0);
    DateTime& last = player.Of<Growth>().ticks.*row.lastTick;
    const std::int64_t missing = maximum - player.currencies[row.key];
    if (missing <= 0 || tick.ticks <= 0 || !last.IsSet() || last > now) {
      last = now;
      continue;
    }
    const std::int64_t gained = std::min((now - last).ticks / tick.ticks, missing);
    last = last + TimeSpan{gained * tick.ticks};
    DateTime& told = (*player.Of<Growth>().told).*row.lastTick;  // outdated if the currency was full until now
    if (told != last) row.tell(player, told = last);
    if (gained > 0) player.Earn(row.key, gained);
  }
}

/// Sells missing currency for gems.
template <class Request, class Response>
void AnswerRefill(GameServer& server, const char* key, const char* gemsForOne) {
  server.On<Request>([key, gemsForOne](const Request&, Player& player) {
    const auto row = std::ranges::find(growing, std::string_view(key), [](const auto& grows) { return grows.key; });
    const auto missing = static_cast<std::int64_t>(RateOf(player, row->maximum)) - player.Balance(key);
    if (missing <= 0) throw Refusal("label_error");
    const double gems = static_cast<double>(missing) * player.Data().gameDefs.Get<double>(gemsForOne);
    player.Pay("hard_currency", std::llrint(gems));
    player.Earn(key, missing);
    DateTime& last = player.Of<Growth>().ticks.*row->lastTick;
    last = Now();
    row->tell(player, last);
    return Response();
  });
}

/// Converts essences, several times if requested.
QxCurrency_CurrencyFusionResponse Fuse(const QxCurrency_CurrencyFusionRequest& ask, Player& player) {
  const Row recipe = player.Data().essenceFusionData.Find(ask.fusionRecipeID);
  if (!recipe || ask.operationCount < 1) throw Refusal("label_error");
  const std::string gate = recipe.GetOr("quest_gate", "");
  const auto& quests = player.Of<QuestLog>().quests;
  if (const auto quest = quests.find(gate);
      !gate.empty() && (quest == quests.end() || quest->second.state != QuestState::Rewarded))
    throw Refusal("label_error");
  const auto times = std::int64_t{ask.operationCount};
  const double decrease = player.Perk(QxAccount_PerkType::EssenceFusionCostDecrease);
  std::vector<QxCurrency_Pair> price(2);
  price[0].currencyKey = recipe.Get<std::string>("source_currency_key");
  price[0].currencyAmount = times * recipe.Get<std::int32_t>("source_currency_count");
  price[1].currencyKey = recipe.Get<std::string>("cost_currency_key");
  price[1].currencyAmount = times * std::llrint(recipe.Get<double>("cost_currency_count") * (1 - decrease));
  player.Pay(price);
  player.Earn(recipe.Get<std::string>("destination_currency_key"),
              times * recipe.Get<std::int32_t>("destination_currency_count"));
  return {};
}

void KeepGrowing(Player& player) {
  Grow(player);
  *player.Of<Growth>().watched = player.Online();
  if (player.Online()) player.After(checkSeconds, KeepGrowing);
}

}  // namespace

void AnswerCurrency(GameServer& server) {
  server.On<QxAccount_CurrencyLoginDataRequest>([](const QxAccount_CurrencyLoginDataRequest&, Player& player) {
    if (!*player.Of<Growth>().watched) KeepGrowing(player);
    QxAccount_CurrencyLoginDataResponse answer;
    answer.loginData = player.Of<Growth>().ticks;
    answer.loginData.accountCurrencyData = player.Balances();
    return answer;
  });
  server.On<QxCurrency_VerifyCurrencyRequest>(
      [](const QxCurrency_VerifyCurrencyRequest&, Player& player) { Grow(player); });
  server.On<QxCurrency_CurrencyFusionRequest>(Fuse);
  AnswerRefill<QxCurrency_RefillEnergyRequest, QxCurrency_RefillEnergyResponse>(server, "energy",
                                                                                "energy_gem_cost_per_currency");
  AnswerRefill<QxCurrency_RefillArenaEnergyRequest, QxCurrency_RefillArenaEnergyResponse>(
      server, "arena_energy", "arena_energy_gem_cost_per_currency");
  AnswerRefill<QxCurrency_RefillTempleKeyRequest, QxCurrency_RefillTempleKeyResponse>(
      server, "temple_key", "temple_key_gem_cost_per_currency");
  AnswerRefill<QxCurrency_RefillGuildWarEnergyRequest, QxCurrency_RefillGuildWarEnergyResponse>(
      server, "guild_war_energy", "guildwar_energy_gem_cost_per_currency");
  AnswerRefill<QxCurrency_RefillHeroEventEnergyRequest, QxCurrency_RefillHeroEventEnergyResponse>(
      server, "hero_event_energy", "hero_event_energy_gem_cost_per_currency");
  AnswerRefill<QxCurrency_RefillHeroVaultEnergyRequest, QxCurrency_RefillHeroVaultEnergyResponse>(
      server, "hero_vault_energy", "hero_vault_energy_gem_cost_per_currency");
  AnswerRefill<QxCurrency_RefillCoopDungeonEnergyRequest, QxCurrency_RefillCoopDungeonEnergyResponse>(
      server, "coop_dungeon_energy", "coop_dungeon_energy_gem_cost_per_currency");
}

}  // namespace corvane::realm
