#include "account/ClientAccountData.h"

#include <algorithm>

#include "account/AccountEvents.h"
#include "account/AccountGuild.h"
#include "account/GlobalDataCache.h"
#include "account/HeroCollection.h"
#include "account/LeaderboardDataSource.h"
#include "account/events.h"
#include "account/items/Airship.h"
#include "account/items/InventoryItem.h"
#include "battle/flow/MissionManager.h"
#include "battle/units/Character.h"
#include "engine/files/Preferences.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/MessageJson.h"
#include "protocol/account.h"
#include "protocol/events.h"
#include "protocol/hero.h"
#include "protocol/inventory.h"

namespace corvane {

ClientAccountData::ClientAccountData(const QxGukey& playerID, std::span<const FeatureManager::Maker> features)
    : OwnedItems(playerID),
      AutoDeselectAfterEvolution(engine::Preferences::GetInt("autodeselectafterevolution") == 1),
      playerID_(playerID) {
  for (const FeatureManager::Maker make :
       {FeatureManager::Make<HeroCollection>, FeatureManager::Make<AccountGuild>, FeatureManager::Make<AccountEvents>})
    features_.push_back(make(*this));
  for (const FeatureManager::Maker make : features) features_.push_back(make(*this));
}

ClientAccountData::~ClientAccountData() = default;

FeatureManager* ClientAccountData::FindFeature(const std::type_info& type) const {
  for (const auto& feature : features_) {
    const FeatureManager& its = *feature;
    if (typeid(its) == type) return feature.get();
  }
  return nullptr;
}

void ClientAccountData::LocalPlayerDidLogin() {
  pvpTeams_.clear();  // the player may have changed them on another device
  ListenToServer();
  LoadInventoryInformation();
  for (const auto& feature : features_) Logger::Guard([&] { feature->LocalPlayerDidLogin(); });
  EventManager::Fire(PlayerDidLoginMessage());
}

void ClientAccountData::LocalPlayerDidLogout() {
  whileLoggedIn_.clear();
  for (const auto& feature : features_) {
    Logger::Guard([&] { feature->LocalPlayerDidLogout(); });
    feature->whileLoggedIn_.clear();
  }
  EventManager::Fire(PlayerDidLogoutMessage(playerID_));
}

void ClientAccountData::ShutdownLocalPlayer() {
  if (auto* missions = Services::Find<MissionManager>()) missions->Stop();
  for (const auto& feature : features_) Logger::Guard([&] { feature->Shutdown(); });
}

void ClientAccountData::ListenToServer() {
  whileLoggedIn_ = ListenForItems();
  std::ranges::move(ListenForBalances(), std::back_inserter(whileLoggedIn_));

  CommsManager& comms = CommsManager::Instance();
  whileLoggedIn_.push_back(
      comms.AddServerMessageListener<QxItem_AddMessage>([this](const auto& message) { OnItemAdded(message); }));
  whileLoggedIn_.push_back(
      comms.AddServerMessageListener<QxInventory_InventoryDataMessage>([this](const auto& message) {
        inventoryData_.Set(message.inventoryData);
        EventManager::Fire(InventoryDataChangeMessage());
      }));
  whileLoggedIn_.push_back(comms.AddServerMessageListener<QxAccount_AccountUpdateMessage>([this](const auto& message) {
    if (!message.accountName.empty()) accountName_ = message.accountName;
    SetAccountXP(static_cast<std::int32_t>(message.accountXp));  // the server counts beyond the last level
    accountVIPXP_ = static_cast<std::int32_t>(message.accountVIPXp);
    GlobalDataCache::UpdateSummaryOf(*this);
    EventManager::Fire(Updated());
  }));
}

void ClientAccountData::OnItemAdded(const QxItem_AddMessage& message) {
  const JsonObject json = JsonObject::Parse(message.itemJson);
  if (json.GetOr("type", "") == convertToString(QxItem_InventoryType::Hero)) {
    QxItem_HeroItem record;
    ReadRecord(record, json);
    return OnHeroAdded(std::move(record));
  }
  const auto item = InventoryItem::factory(json);
  if (!item) return Logger::Error("got a new InventoryItem, but could not create it", Logger::LocalAndRemote);
  const bool isKept =
      Owns(item->uniqueID) ||
      (item->type != QxItem_InventoryType::Building && AddItem(item)) ||  // buildings arrive with the login data
      std::ranges::any_of(features_, [&](const auto& feature) { return feature->TakeItem(item); });
  if (!isKept)
    Logger::Error(
        "got a new InventoryItem, but the type (" + std::string(convertToString(item->type)) + ")  was not handled",
        Logger::LocalAndRemote);
}

void ClientAccountData::OnHeroAdded(QxItem_HeroItem record) {
  const bool isUpdate = FindAnyHero(record.uniqueID) != nullptr;
  const auto hero = AddHero(std::move(record));
  if (!hero) return;
  if (!isUpdate) Get<HeroCollection>().addPossibleHeroToCollection(hero->XmlName());
  EventManager::Fire(CharacterRosterChangeMessage(isUpdate ? hero : nullptr));
}

// --- levels ---

void ClientAccountData::SetAccountXP(std::int32_t xp) {
  accountXP_ = xp;
  SetLastKnownClientCachedAccountLevel(AccountLevel());
}

std::int32_t ClientAccountData::RemainingXPToNextLevel() const {
  const std::int32_t level = AccountLevel();
  if (level >= level_.MaximumLevel()) return 0;
  const std::int64_t missing = std::int64_t{level_.XPForLevel(level + 1)} - accountXP_;
  return static_cast<std::int32_t>(std::min<std::int64_t>(missing, INT32_MAX));
}

// --- who is busy ---

std::vector<QxGukey> ClientAccountData::getOccupiedItemIDsByContext(BusyContext context) const {
  std::vector<QxGukey> ids;
  for (const auto& feature : features_)
    if (feature->Keeps(context)) feature->AddOccupiedItems(ids);
  return ids;
}

bool ClientAccountData::IsItemWithIDBusyInContext(const QxGukey& id, BusyContext context) const {
  return std::ranges::any_of(
      features_, [&](const auto& feature) { return feature->Keeps(context) && feature->IsItemOccupied(id); });
}

QxGukey ClientAccountData::firstAvailableAirshipID(BusyContext context) const {
  const auto busy = getOccupiedItemIDsByContext(context);
  for (const auto& airship : getAllAirships())
    if (std::ranges::find(busy, airship->uniqueID) == busy.end()) return airship->uniqueID;
  return {};
}

std::int32_t ClientAccountData::getAirshipsBusyByContext(BusyContext context) const {
  return static_cast<std::int32_t>(std::ranges::count_if(
      getAllAirships(), [&](const auto& airship) { return IsItemWithIDBusyInContext(airship->uniqueID, context); }));
}

// --- other players ---

void ClientAccountData::AddFriends(std::vector<QxAccount_PlayerSummary>& friends) const {
  for (const auto& feature : features_) feature->AddFriends(friends);
}

LeaderboardDataSource& ClientAccountData::getLeaderboardData(const std::string& leaderboardID,
                                                             std::int32_t periodOffset) {
  auto& source = leaderboards_[{leaderboardID, periodOffset}];
  if (!source) source = std::make_unique<LeaderboardDataSource>(leaderboardID, periodOffset);
  return *source;
}

const OwnedItems::Heroes& ClientAccountData::getHeroesForPVPTeam(QxPVP_TeamType type) const {
  static const Heroes none;
  const auto found = pvpTeams_.find(type);
  return found == pvpTeams_.end() ? none : found->second;
}

void ClientAccountData::setHeroesForPVPTeam(QxPVP_TeamType type, Heroes heroes) { pvpTeams_[type] = std::move(heroes); }

}  // namespace corvane
