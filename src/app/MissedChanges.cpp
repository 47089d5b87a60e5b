#include "app/MissedChanges.h"

#include <unordered_set>

#include "account/AccountGuild.h"
#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "account/events.h"
#include "account/items/Airship.h"
#include "account/items/Building.h"
#include "account/items/Equipment.h"
#include "account/items/Jewel.h"
#include "battle/units/Character.h"
#include "features/equipment/events.h"
#include "features/friends/FriendsManager.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "protocol/MessageJson.h"
#include "protocol/account.h"
#include "protocol/building.h"
#include "protocol/currency.h"
#include "protocol/equipment.h"
#include "protocol/hero.h"
#include "session/BuildConfig.h"
#include "ui/screens/BasicDialogPresenter.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using IDs = std::unordered_set<QxGukey>;

int toldMessages = 0;

void Tell(const QxNetMessageBase& message) {
  ++toldMessages;
  CommsManager::Instance().ReceiveForwardedServerMessage(message);
}

template <class Message, class Value>
void Tell(Value Message::*field, const Value& value) {
  Message message;
  message.*field = value;
  Tell(message);
}

void TellNew(const QxItem_InventoryItem& item) { Tell(&QxItem_AddMessage::itemJson, WriteRecord(item).ToJson()); }

template <class Item>
IDs Keys(const std::vector<Item>& items) {
  IDs keys;
  for (const Item& item : items) keys.insert(item.uniqueID);
  return keys;
}

// --- balances, levels and other single values ---

void TakeBalances(const QxAccount_CurrencyLoginData& now) {
  Tell(&QxCurrency_UpdateEnergyTimerMessage::lastEnergyTickDate, now.lastEnergyTickDate);
  Tell(&QxCurrency_UpdateArenaKeyTimerMessage::lastArenaKeyTickDate, now.lastArenaKeyTickDate);
  Tell(&QxCurrency_UpdateTempleKeyTimerMessage::lastTempleKeyTickDate, now.lastTempleKeyTickDate);
  Tell(&QxCurrency_UpdateGuildWarEnergyTimerMessage::lastGuildWarEnergyTickDate, now.lastGuildWarEnergyTickDate);
  Tell(&QxCurrency_UpdateHeroEventEnergyTimerMessage::lastHeroEventEnergyTickDate, now.lastHeroEventEnergyTickDate);
  Tell(&QxCurrency_UpdateHeroVaultEnergyTimerMessage::lastHeroVaultEnergyTickDate, now.lastHeroVaultEnergyTickDate);
  Tell(&QxCurrency_UpdateDungeonEventKeyTimerMessage::lastDungeonEventKeyTickDate, now.lastDungeonEventKeyTickDate);
  Tell(&QxCurrency_UpdateCoopDungeonEnergyTimerMessage::lastCoopDungeonEnergyTickDate,
       now.lastCoopDungeonEnergyTickDate);
  Tell(&QxAccount_CurrencyUpdateMessage::accountCurrencyData, now.accountCurrencyData);
}

void TakeProfile(const QxAccount_AccountLoginData& now) {
  QxAccount_AccountUpdateMessage update;
  update.accountName = now.accountName;
  update.accountXp = now.accountXp;
  update.accountVIPXp = now.accountVIPXp;
  const std::string emblem = std::exchange(LocalPlayer().AccountEmblemID, now.accountEmblemID);
  Tell(update);  // also updates the summary, which contains the emblem
  if (emblem != now.accountEmblemID) EventManager::Fire(PlayerEmblemChanged());
  for (const QxItem_AirshipItem& airship : now.airships)
    if (!LocalPlayer().getAirshipByID(airship.uniqueID)) TellNew(airship);
}

void TakeBuildings(const std::vector<QxItem_BuildingItem>& buildings) {
  for (const QxItem_BuildingItem& now : buildings)
    if (const auto building = LocalPlayer().GetBuildingByID(now.uniqueID);
        building && building->GetLevel() != now.level)
      Tell(&QxBuilding_UpdateMessage::building, now);
}

// --- items ---

/// The login data does not contain the equipment of heroes in reserve.
bool IsInReserve(const Equipment* piece) {
  return piece && LocalPlayer().checkInactiveHeroIDExists(piece->equippedHeroID);
}

void TellGone(std::vector<QxGukey> ids) {
  if (!ids.empty()) Tell(&QxEquipment_ItemsRemovedMessage::itemIDs, ids);
}

void TakeJewels(const std::vector<QxItem_JewelItem>& jewels) {
  const ClientAccountData& account = LocalPlayer();
  for (const QxItem_JewelItem& now : jewels) {
    const auto jewel = account.getJewelByID(now.uniqueID, false);
    if (!jewel)
      TellNew(now);
    else if (jewel->stars != now.stars || jewel->level != now.level || jewel->abilityKey != now.abilityKey ||
             jewel->equippedEquipmentID != now.equippedEquipmentID)
      Tell(&QxEquipment_JewelUpdateMessage::updatedJewel, now);
  }
  const IDs there = Keys(jewels);
  std::vector<QxGukey> gone;
  for (const auto& jewel : account.getAllJewels())
    if (!there.contains(jewel->uniqueID) && !IsInReserve(account.getEquipmentByID(jewel->equippedEquipmentID).get()))
      gone.push_back(jewel->uniqueID);
  TellGone(std::move(gone));
}

bool Differs(const Equipment& piece, const QxItem_EquipmentItem& now) {
  const auto holds = [](const Equipment::JewelSlot& socket, const QxEquipment_JewelSlot& told) {
    return (socket.jewel ? socket.jewel->uniqueID : QxGukey()) == told.jewelID;
  };
  return piece.stars != now.stars || piece.level != now.level || piece.equippedHeroID != now.equippedHeroID ||
         !std::ranges::equal(piece.jewelSlots, now.jewelSlots, holds);
}

void TakePieces(const std::vector<QxItem_EquipmentItem>& pieces) {
  const ClientAccountData& account = LocalPlayer();
  for (const QxItem_EquipmentItem& now : pieces) {
    const auto piece = account.getEquipmentByID(now.uniqueID);
    if (!piece)
      TellNew(now);
    else if (Differs(*piece, now))
      Tell(&QxEquipment_UpdateMessage::updatedEquipment, now);
  }
  const IDs there = Keys(pieces);
  std::vector<QxGukey> gone;
  for (const auto& piece : account.getAllEquipment())
    if (!there.contains(piece->uniqueID) && !IsInReserve(piece.get())) gone.push_back(piece->uniqueID);
  TellGone(std::move(gone));
}

bool WearsOther(const Character& hero, const QxItem_HeroItem& now) {
  if (!hero.HasLoadedEquipment()) return true;
  IDs told;
  for (const QxEquipment_EquipmentSlot& slot : now.equippedSlots)
    if (!slot.itemID.IsEmpty()) told.insert(slot.itemID);
  return told != [&] {
    IDs worn;
    for (const auto& piece : hero.GetEquipment()) worn.insert(piece->uniqueID);
    return worn;
  }();
}

bool Differs(const Character& hero, const QxItem_HeroItem& now) {
  const auto isAscendedSo = [&](const QxFloatProperty& count) {
    const auto stat = FindEnum(count.key, statTypeNames);
    return !stat || hero.getAscensionLevelForStat(*stat) == TruncateToInt32(count.value);
  };
  return hero.Stars != now.stars || hero.XP != now.xp || hero.RankXP != now.rankXP ||
         hero.Rank != std::max(1, now.rank) || hero.IsAscended != now.isAscended || hero.IsLocked != now.isLocked ||
         hero.CommanderSkillDisabled != now.commanderSkillDisabled ||
         (!now.abilityUpgradeCount.empty() && hero.AbilityUpgradeCount != now.abilityUpgradeCount) ||
         !std::ranges::all_of(now.statAscensionCount, isAscendedSo) || WearsOther(hero, now);
}

void TakeHeroes(const std::vector<QxItem_HeroItem>& heroes) {
  const ClientAccountData& account = LocalPlayer();
  for (const QxItem_HeroItem& now : heroes) {
    const auto hero = account.FindAnyHero(now.uniqueID);
    if (hero && (now.isActive != account.checkHeroIDExists(now.uniqueID) || Differs(*hero, now)))
      Tell(&QxHero_UpdateMessage::hero, now);
    else if (!hero && now.isActive)  // the reserve is loaded on demand
      TellNew(now);
  }
  const IDs there = Keys(heroes);
  std::vector<QxGukey> gone;
  for (const auto* mine : {&account.getAllHeroes(), &account.getAllInactiveHeroes()})
    for (const auto& hero : *mine)
      if (!there.contains(hero->uniqueID)) gone.push_back(hero->uniqueID);
  for (const QxGukey& id : gone) Tell(&QxHero_RemovedMessage::uniqueID, id);
}

void TakeTeams(const std::vector<QxTeam_TeamData>& teams) {
  ClientAccountData& account = LocalPlayer();
  for (const QxTeam_TeamData& now : teams) {
    const auto team = account.getTeamByID(now.teamID);
    if (!team)
      account.addTeam(Team::FromTeamData(now, account));
    else if (team->getName() != now.teamName || team->getTeamData().heroes != now.heroes)
      account.updateTeam(Team::FromTeamData(now, account));
  }
  for (const auto& team : std::vector(account.getAllTeams()))
    if (!std::ranges::count(teams, team->teamID, &QxTeam_TeamData::teamID)) account.removeTeam(team->teamID);
}

// --- requests ---

/// Requests that are sent together.
struct Round {
  std::size_t missing = 0;
  bool isRepeated = false;  // because of a missing answer
  bool isLost = false;      // together with the connection, so the next login begins another round

  void Take(ResponseResult result) {
    isLost |= result == ResponseResult::CANCELLED;
    if (result == ResponseResult::FAILURE && !std::exchange(isRepeated, true))
      AskAgainLater(LocalPlayer(), TellMissedChanges);
    if (--missing > 0 || isLost) return;
    const bool isUnclear = CommsManager::Instance().EndLostShields();
    // Some orders have their own message.
    if (isUnclear && !ScreenDirector::Director().IsDialogActive("BasicDialog"))
      TellPlayer("connection_lost_title", "connection_lost_message");
  }
};

constexpr RequestOptions Quietly{.shield = TapShieldType::None, .timeout = BuildConfig::LOAD_PLAYER_ITEMS_TIMEOUT};

/// Passes the response to `take`, or null if the request failed.
template <class Request, class Take>
void Ask(const std::shared_ptr<Round>& round, Take take) {
  ++round->missing;
  CommsManager::Instance().Request(Request(), Quietly, [round, take](ResponseResult result, const auto* response) {
    Logger::Guard([&] { take(response && response->success ? response : nullptr); });
    round->Take(result);
  });
}

/// Items arrive in batches before the responses. Compare them in the last response, because later messages are newer.
/// Do not compare if a response is missing.
template <class... Requests, class Batch, class Item>
void AskForItems(const std::shared_ptr<Round>& round, std::vector<Item> Batch::*batch,
                 void (*take)(const std::vector<Item>&)) {
  struct Told {
    std::vector<Item> items;
    Subscription batches;
    std::size_t missing = sizeof...(Requests);
    bool isWhole = true;
  };
  const auto told = std::make_shared<Told>();
  told->batches =
      CommsManager::Instance().AddServerMessageListener<Batch>([batch, items = &told->items](const Batch& message) {
        items->insert(items->end(), (message.*batch).begin(), (message.*batch).end());
      });
  const auto answered = [told, take](const auto* response) {
    told->isWhole &= response != nullptr;
    const int before = toldMessages;
    if (--told->missing == 0 && told->isWhole) take(told->items);
    // An unnecessary refresh would close questions about equipment.
    if (toldMessages != before) EventManager::Fire(RefreshEquipmentScreenEvent());
    if constexpr (requires { response->teams; })
      if (told->isWhole) TakeTeams(response->teams);
  };
  (Ask<Requests>(round, answered), ...);
}

}  // namespace

void TellMissedChanges() {
  const auto round = std::make_shared<Round>();
  Ask<QxAccount_CurrencyLoginDataRequest>(round, [](const auto* response) {
    if (response) TakeBalances(response->loginData);
  });
  Ask<QxAccount_AccountLoginDataRequest>(round, [](const auto* response) {
    if (response) TakeProfile(response->loginData);
  });
  Ask<QxBuilding_BuildingLoginDataRequest>(round, [](const auto* response) {
    if (response) TakeBuildings(response->buildings);
  });
  Ask<QxAccount_GetMyPerksRequest>(round, [](const auto* response) {
    if (response) Tell(&QxAccount_PerksMessage::perks, response->perks);
  });
  LocalPlayer().Get<AccountGuild>().reloadGuildInformation();
  LocalPlayer().Get<FriendsManager>().RequestListFriends([] { EventManager::Fire(FriendsUpdated()); },
                                                         TapShieldType::None);
  // Equipment needs its jewels, and heroes need their equipment.
  AskForItems<QxEquipment_JewelLoginDataRequest>(round, &QxEquipment_BatchJewelUpdateMessage::updatedJewelBatch,
                                                 TakeJewels);
  AskForItems<QxEquipment_EquipmentLoginDataRequest>(round, &QxEquipment_BatchUpdateMessage::updatedEquipmentBatch,
                                                     TakePieces);
  // Teams need their heroes.
  AskForItems<QxHero_LoadReserveBarracksRequest, QxHero_HeroLoginDataRequest>(round, &QxHero_BatchUpdateMessage::heros,
                                                                              TakeHeroes);
}

}  // namespace corvane
