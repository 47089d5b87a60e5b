#include <chrono>

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/LoginAccountData.h"
#include "account/Team.h"
#include "account/items/Airship.h"
#include "account/items/Building.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

using Clock = std::chrono::steady_clock;

/// Waits for the next frame if this one has taken too long. Most accounts need only one frame.
engine::Routine GiveWay(Clock::time_point& since) {
  if (Clock::now() - since < std::chrono::milliseconds(12)) co_return;
  co_await engine::NextFrame();
  since = Clock::now();
}

}  // namespace

engine::Routine ClientAccountData::Init(LoginAccountData login, std::function<void(std::string_view step)> onStep) {
  Clock::time_point since = Clock::now();
  const auto begin = [&](std::string_view step) {
    if (onStep) onStep(step);
    return GiveWay(since);
  };
  // One invalid record must not affect the others.
  const auto add = [this](const auto& record, auto make) { Logger::Guard([&] { AddItem(make(record)); }); };

  co_await begin("account");
  SetProfile(login);
  co_await begin("buildings");
  for (const auto& record : login.buildings) add(record, Building::fromInventoryItem);
  co_await begin("jewels");
  for (const auto& record : login.jewels) add(record, Jewel::fromInventoryItem);
  co_await begin("equipment");
  for (const auto& record : login.equipment) add(record, Equipment::fromInventoryItem);

  co_await begin("heroes");
  for (std::size_t i = 0; i < login.heroes.size(); ++i) {
    if (i % 50 == 49) co_await GiveWay(since);
    const QxItem_HeroItem& record = login.heroes[i];
    bool isThere = false;
    Logger::Guard([&] { isThere = AddHero(record) != nullptr; });
    if (!isThere) Logger::Error("Failed to create hero", Logger::LocalAndRemote, {{"hero item", record.ToString()}});
  }

  co_await begin("airships");
  for (const auto& record : login.account.airships) add(record, Airship::fromInventoryItem);
  co_await begin("teams");
  AddTeams(login);
  co_await begin("managers");
  for (const auto& feature : features_) feature->Start(login);
  Get<AccountGuild>().refillFriendsAndGuildmates();
}

void ClientAccountData::SetProfile(const LoginAccountData& login) {
  const QxAccount_AccountLoginData& account = login.account;
  accountName_ = account.accountName;
  SetAccountXP(account.accountXp);
  accountVIPXP_ = account.accountVIPXp;
  AccountEmblemID = account.accountEmblemID;
  newPlayerCalendarVersion = account.newPlayerCalendarVersion;
  PreviousLastSessionStartDate = account.previousLastSessionStartDate;
  FirstLoadCompleteDate = account.firstLoadCompleteDate;
  HasDeveloperPermissons = login.permissions.developerPermissions;
  HasQAPermissions = login.permissions.qaPermissions || HasDeveloperPermissons;
  testGroups = login.testGroups;
  perkManager.Reload(login.perks);
  SetBalances(login.currencies);
}

void ClientAccountData::AddTeams(const LoginAccountData& login) {
  for (const QxTeam_TeamData& record : login.teams) KeepTeam(Team::FromTeamData(record, *this));
}

}  // namespace corvane
