#include "account/AccountBalances.h"

#include <algorithm>

#include "account/events.h"
#include "foundation/Numbers.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "protocol/currency.h"

namespace corvane {
namespace {

using Perk = QxAccount_PerkType;

/// A currency that refills. Its values are perks of the player, or settings of the game if those are unknown.
struct Refilling {
  std::string_view key;
  Perk maxPerk = Perk::Unknown;
  const char* maxTunable = nullptr;
  Perk perMinutePerk = Perk::Unknown;
  Perk increasePerk = Perk::Unknown;
  const char* perMinuteTunable = nullptr;
  DateTime QxAccount_CurrencyLoginData::*lastTick;
};

constexpr Refilling refilling[AccountBalances::RefillingCurrencies] = {
    {.key = "energy",
     .maxPerk = Perk::MaxEnergy,
     .perMinutePerk = Perk::EnergyPerMin,
     .increasePerk = Perk::EnergyPerMinIncrease,
     .lastTick = &QxAccount_CurrencyLoginData::lastEnergyTickDate},
    {.key = "arena_energy",
     .maxPerk = Perk::MaxArenaTokens,
     .perMinutePerk = Perk::ArenaTokensPerMin,
     .increasePerk = Perk::ArenaTokensPerMinIncrease,
     .lastTick = &QxAccount_CurrencyLoginData::lastArenaKeyTickDate},
    {.key = "temple_key",
     .maxPerk = Perk::MaxKeys,
     .perMinutePerk = Perk::TempleKeysPerMin,
     .increasePerk = Perk::TempleKeysPerMinIncrease,
     .lastTick = &QxAccount_CurrencyLoginData::lastTempleKeyTickDate},
    {.key = "guild_war_energy",
     .maxPerk = Perk::MaxGuildWarEnergy,
     .perMinutePerk = Perk::GuildWarEnergyPerMin,
     .increasePerk = Perk::GuildWarEnergyPerMinIncrease,
     .lastTick = &QxAccount_CurrencyLoginData::lastGuildWarEnergyTickDate},
    {.key = "hero_event_energy",
     .maxPerk = Perk::MaxHeroEventEnergy,
     .perMinuteTunable = "heroEventEnergyPerMin",
     .lastTick = &QxAccount_CurrencyLoginData::lastHeroEventEnergyTickDate},
    {.key = "hero_vault_energy",
     .maxTunable = "maxHeroVaultEnergy",
     .perMinuteTunable = "heroVaultEnergyPerMin",
     .lastTick = &QxAccount_CurrencyLoginData::lastHeroVaultEnergyTickDate},
    {.key = "dungeon_event_key",
     .maxTunable = "maxDungeonEventKeys",
     .perMinuteTunable = "dungeonEventKeysPerMin",
     .lastTick = &QxAccount_CurrencyLoginData::lastDungeonEventKeyTickDate},
    {.key = "coop_dungeon_energy",
     .maxTunable = "maxCoopDungeonEnergy",
     .perMinuteTunable = "coopDungeonEnergyPerMin",
     .lastTick = &QxAccount_CurrencyLoginData::lastCoopDungeonEnergyTickDate},
};

const Refilling* FindRefilling(std::string_view key) {
  const auto* found = std::ranges::find(refilling, key, &Refilling::key);
  return found == std::end(refilling) ? nullptr : found;
}

}  // namespace

std::int32_t AccountBalances::GetMaxForCurrency(std::string_view key) const {
  const Refilling* its = FindRefilling(key);
  if (!its) return 0;
  if (its->maxTunable) return GameData::Current().gameDefs.Get<std::int32_t>(its->maxTunable);
  return TruncateToInt32(perkManager.getPerkData(its->maxPerk));
}

std::int32_t AccountBalances::SecondsPerCurrencyTick(std::string_view key) const {
  const Refilling* its = FindRefilling(key);
  if (!its) return 0;
  // Uses the same formula as the server, so that both round alike.
  if (its->perMinuteTunable) {
    const float perSecond = GameData::Current().gameDefs.Get<float>(its->perMinuteTunable) / 60;
    return TruncateToInt32(1 / perSecond);
  }
  const float perMinute =
      perkManager.getPerkData(its->perMinutePerk) * (perkManager.getPerkData(its->increasePerk) + 1);
  const float minutes = 1 / perMinute;
  return TruncateToInt32(minutes * 60);
}

DateTime AccountBalances::GetLastCurrencyTick(std::string_view key) const {
  const Refilling* its = FindRefilling(key);
  return its ? lastTicks_[static_cast<std::size_t>(its - refilling)] : ClientTime::CurrentTime();
}

DateTime AccountBalances::CurrencyFullDate(std::string_view key) const {
  if (!FindRefilling(key)) return ClientTime::CurrentTime();
  constexpr std::int32_t noTick = std::numeric_limits<std::int32_t>::max();
  const std::int32_t tick = SecondsPerCurrencyTick(key);
  const auto count = [](std::int64_t amount) { return std::clamp<std::int64_t>(amount, -noTick, noTick); };
  const std::int64_t missing = count(GetMaxForCurrency(key) - count(currency.getCurrency(key)));
  if (missing > 0 && tick == noTick) return TimeTools::DEFAULT_TIME;

  const DateTime last = GetLastCurrencyTick(key);
  const std::int64_t first = -(last.ticks / TimeSpan::TicksPerSecond);
  const std::int64_t end = (DateTime::MaxTicks - last.ticks) / TimeSpan::TicksPerSecond;
  return last + TimeSpan::FromSeconds(std::clamp(missing * tick, first, end));
}

void AccountBalances::SetBalances(const QxAccount_CurrencyLoginData& login) {
  currency = AccountCurrencyData(login.accountCurrencyData.currencyPairs);
  for (std::size_t i = 0; i < RefillingCurrencies; ++i) lastTicks_[i] = login.*refilling[i].lastTick;
}

std::vector<Subscription> AccountBalances::ListenForBalances() {
  CommsManager& comms = CommsManager::Instance();
  std::vector<Subscription> subscriptions;
  subscriptions.push_back(comms.AddServerMessageListener<QxAccount_CurrencyUpdateMessage>([this](const auto& message) {
    currency = AccountCurrencyData(message.accountCurrencyData.currencyPairs);
    EventManager::Fire(AccountCurrencyData::Updated());
  }));
  subscriptions.push_back(comms.AddServerMessageListener<QxAccount_PerksMessage>([this](const auto& message) {
    perkManager.Reload(message.perks);
    // Perks determine the maxima.
    EventManager::Fire(AccountCurrencyData::Updated());
    EventManager::Fire(InventoryDataChangeMessage());
  }));

  const auto follow = [&]<class Message>(std::string_view key, DateTime Message::*lastTick) {
    DateTime& tick = lastTicks_[static_cast<std::size_t>(FindRefilling(key) - refilling)];
    subscriptions.push_back(comms.AddServerMessageListener<Message>(
        [&tick, lastTick](const Message& message) { tick = message.*lastTick; }));
  };
  follow("energy", &QxCurrency_UpdateEnergyTimerMessage::lastEnergyTickDate);
  follow("arena_energy", &QxCurrency_UpdateArenaKeyTimerMessage::lastArenaKeyTickDate);
  follow("temple_key", &QxCurrency_UpdateTempleKeyTimerMessage::lastTempleKeyTickDate);
  follow("guild_war_energy", &QxCurrency_UpdateGuildWarEnergyTimerMessage::lastGuildWarEnergyTickDate);
  follow("hero_event_energy", &QxCurrency_UpdateHeroEventEnergyTimerMessage::lastHeroEventEnergyTickDate);
  follow("hero_vault_energy", &QxCurrency_UpdateHeroVaultEnergyTimerMessage::lastHeroVaultEnergyTickDate);
  follow("dungeon_event_key", &QxCurrency_UpdateDungeonEventKeyTimerMessage::lastDungeonEventKeyTickDate);
  follow("coop_dungeon_energy", &QxCurrency_UpdateCoopDungeonEnergyTimerMessage::lastCoopDungeonEnergyTickDate);
  return subscriptions;
}

}  // namespace corvane
