/*
 * Gathers a player's data into one LoginAccountData, one request after another. Progress goes to
 * LoginSteps and the requests go through Ask, which turns a missing answer into a LoginFailure and
 * a refused one into either a failure or a default answer. Heroes, equipment and jewels come a
 * second way: listeners collect their batches while the requests run. The server's tables are not
 * part of the result but are handed to TakeServerTables at the end.
 */
#include "app/LoginAccountLoading.h"

#include "app/LoginFailure.h"
#include "app/LoginSteps.h"
#include "foundation/Logger.h"
#include "gamedata/ServerTables.h"
#include "net/CommsManager.h"
#include "protocol/copy.h"
#include "services/PerformanceTelemetry.h"
#include "session/BuildConfig.h"

namespace corvane {
namespace {

constexpr double componentTime = BuildConfig::LOAD_PLAYER_COMPONENT_DATA_TIMEOUT;
constexpr double itemsTime = BuildConfig::LOAD_PLAYER_ITEMS_TIMEOUT;

/// Whether a refused answer ends the login, or counts as an answer without data.
enum class Refused { EndsTheLogin, HoldsNothing };

// Sends a request with its default fields and waits for the answer. The text in failure is both
// the error thrown and the step named in the log.
template <class Request>
engine::RoutineOf<typename Request::Response> Ask(double time, const char* failure,
                                                  Refused refused = Refused::EndsTheLogin) {
  auto reply = co_await CommsManager::Instance().Request(
      Request(), {.shield = TapShieldType::None, .timeout = time, .belongsToLogin = true});
  Services::Get<PerformanceTelemetry>().OnLoginDataLoaded();
  // A missing answer ends the login whatever the caller chose; that choice covers only answers
  // that arrived and were refused.
  if (!reply) throw LoginFailure(failure);
  if (reply->success) co_return std::move(*reply.response);
  Logger::Error("The server refused to send the account's data", Logger::LocalAndRemote,
                {{"step", failure}, {"reason", reply->failReasonStr}});
  if (refused == Refused::EndsTheLogin) throw LoginFailure(failure);
  // A default answer lets the caller read its fields as usual, without a special case for the
  // refusal.
  co_return typename Request::Response();
}

/// Heroes, equipment and jewels arrive in separate messages before the answer.
template <class Batch, class Item>
[[nodiscard]] Subscription Collect(std::vector<Item> Batch::*batch, std::vector<Item>& into) {
  // Appends, as the items may come in several batches. The listener holds a reference to the
  // vector, so the subscription must not outlive it.
  return CommsManager::Instance().AddServerMessageListener<Batch>([batch, &into](const Batch& message) {
    into.insert(into.end(), (message.*batch).begin(), (message.*batch).end());
  });
}

}  // namespace

engine::RoutineOf<LoginAccountData> LoadAccountData(LoginSteps& steps) {
  LoginAccountData data;
  steps.Take("loading_account_data", "loginstatus_loading_account_data");
  auto account = co_await Ask<QxAccount_AccountLoginDataRequest>(componentTime, "error_loginfailed_account_data");
  data.account = std::move(account.loginData);
  data.permissions = account.permissionsData;
  auto currencies = co_await Ask<QxAccount_CurrencyLoginDataRequest>(componentTime, "error_loginfailed_currency_data");
  data.currencies = std::move(currencies.loginData);
  steps.Take("loading_world_map", "loginstatus_loading_world_map");
  auto map = co_await Ask<QxWorldMap_LoginDataRequest>(componentTime, "error_loginfailed_worldmap_data");
  data.worldMap = std::move(map.loginData);

  // Listening begins before the items are asked for, as a batch that arrived earlier would be
  // missed. The subscriptions are declared after data and so end before it, which keeps their
  // references into it valid.
  const Subscription heroes = Collect(&QxHero_BatchUpdateMessage::heros, data.heroes);
  const Subscription equipment = Collect(&QxEquipment_BatchUpdateMessage::updatedEquipmentBatch, data.equipment);
  const Subscription jewels = Collect(&QxEquipment_BatchJewelUpdateMessage::updatedJewelBatch, data.jewels);
  steps.Take("loading_buildings", "loginstatus_loading_buildings");
  auto buildings = co_await Ask<QxBuilding_BuildingLoginDataRequest>(itemsTime, "error_loginfailed_building_data");
  data.buildings = std::move(buildings.buildings);
  steps.Take("loading_heroes", "loginstatus_loading_heroes");
  // The answer itself brings only the teams; the heroes have come in batches by then.
  auto teams = co_await Ask<QxHero_HeroLoginDataRequest>(itemsTime, "error_loginfailed_hero_data");
  data.teams = std::move(teams.teams);
  steps.Take("loading_equipment", "loginstatus_loading_equipment");
  // The answer's content is dropped. Waiting for it matters, because the batches come before it
  // and the equipment is then complete in data.
  co_await Ask<QxEquipment_EquipmentLoginDataRequest>(itemsTime, "error_loginfailed_equipment_data");
  steps.Take("loading_jewels", "loginstatus_loading_jewels");
  co_await Ask<QxEquipment_JewelLoginDataRequest>(itemsTime, "error_loginfailed_jewels_data");

  using enum Refused;
  steps.Take("loading_guild", "loginstatus_loading_guild");
  // A refusal here, as with perks, friends, test groups and tables, does not keep the player out.
  auto guild = co_await Ask<QxGuild_GetMyGuildInfoRequest>(itemsTime, "error_loginfailed_corvane_data", HoldsNothing);
  // A default ID stands for no guild; data.guild then stays as it was.
  if (guild.guild.guildID != QxGukey()) data.guild = std::move(guild.guild);
  data.hasGuildRisen = guild.isLevelChanged;
  steps.Take("loading_perks", "loginstatus_loading_perks");
  auto perks = co_await Ask<QxAccount_GetMyPerksRequest>(itemsTime, "error_loginfailed_perk_data", HoldsNothing);
  data.perks = std::move(perks.perks);
  steps.Take("loading_story", "loginstatus_loading_story");
  auto quests = co_await Ask<QxQuest_LoginDataRequest>(itemsTime, "error_loginfailed_quest_data");
  data.quests = std::move(quests.status);
  steps.Take("loading_friends", "loginstatus_loading_friends");
  data.friends = co_await Ask<QxFriends_ListFriendsRequest>(itemsTime, "error_loginfailed_friend_data", HoldsNothing);
  steps.Take("finalizing_load", "loginstatus_finalizing_load");
  auto groups =
      co_await Ask<QxAccount_GetTestingGroupsRequest>(itemsTime, "error_loginfailed_test_groups_data", HoldsNothing);
  data.testGroups = std::move(groups.groups);
  TakeServerTables(co_await Ask<QxCopyCSVRequest>(itemsTime, "error_loginfailed_server_data", HoldsNothing));
  co_return data;
}

}  // namespace corvane
