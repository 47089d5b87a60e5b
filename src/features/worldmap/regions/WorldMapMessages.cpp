#include "account/ClientAccountData.h"
#include "features/notifications/NotificationsManager.h"
#include "features/worldmap/regions/ArenaRegion.h"
#include "features/worldmap/regions/CoopRegion.h"
#include "features/worldmap/regions/MineRegion.h"
#include "features/worldmap/regions/StoryRegion.h"
#include "features/worldmap/regions/WorldMap.h"
#include "features/worldmap/regions/events.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/mine.h"

namespace corvane {

void WorldMap::Queue(std::shared_ptr<const EventManagerEvent> notif) const {
  account_.Get<ClientNotificationsManager>().AddNotif(std::move(notif));
}

void WorldMap::FireAndQueue(std::shared_ptr<const EventManagerEvent> notif) const {
  EventManager::Fire(*notif);
  account_.Get<ClientNotificationsManager>().AddNotifWithPriority(std::move(notif), NotificationsPriority::Low);
}

template <class Region, class Record>
std::shared_ptr<Region> WorldMap::Add(Regions<Region>& regions, const Record& record, const char* kind) {
  if (std::ranges::any_of(regions, [&](const auto& region) { return region->regionID == record.regionID; })) {
    Logger::Warning(kind + std::string(" already exists"), Logger::LocalOnly, {{"regionKey", record.regionKey}});
    return nullptr;
  }
  return regions.emplace_back(BaseRiftRegion::Make<Region>(record));
}

template <class Message, class Listener>
void WorldMap::On(Listener listener) {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<Message>(std::move(listener)));
}

void WorldMap::ListenForRegions() {
  On<QxWorldMap_UpdateWorldMessage>([this](const auto& message) { UpdateWorldMap(message.map); });
  On<QxWorldMap_RemoveRegionMessage>([this](const auto& message) {
    if (!RemoveRegion(message.regionID))
      return Logger::Warning("could not remove region", Logger::LocalOnly, {{"regionID", message.regionID.ToString()}});
    const auto removed = std::make_shared<RemoveRegionMessage>(message.regionID, message.riftLocation);
    Queue(removed);
    EventManager::Fire(*removed);
  });
  On<QxWorldMap_AddArenaRegionMessage>([this](const auto& message) {
    if (const auto region = Replace(arenaRegion_, message.arenaRegion))
      Queue(std::make_shared<AddArenaRegionMessage>(region));
    else
      Logger::Warning("arena region already exists");
  });
  On<QxWorldMap_AddDailyRegionMessage>([this](const auto& message) {
    const auto region = Add(dailyRegions_, message.dailyRegion, "daily region");
    if (!region) return;
    Queue(std::make_shared<AddRegionMessage>(region));
    EventManager::Fire(AddTempleRegionMessage(region));
  });
  On<QxWorldMap_AddGuildTempleRegionMessage>([this](const auto& message) {
    const auto region = Add(guildTempleRegions_, message.guildTempleRegion, "guild temple region");
    if (!region) return;
    Queue(std::make_shared<AddRegionMessage>(region));
    EventManager::Fire(AddTempleRegionMessage(region));
  });
  On<QxWorldMap_AddCoopRegionMessage>([this](const auto& message) {
    const auto region = Add(coopRegions_, message.coopRegion, "coop region");
    if (!region) return;
    Queue(std::make_shared<AddRegionMessage>(region));
    EventManager::Fire(AddCoopRegionMessage(region));
  });
  On<QxWorldMap_AddHeroEventRegionMessage>([this](const auto& message) {
    if (const auto region = Add(heroEventRegions_, message.heroEventRegion, "hero event region"))
      EventManager::Fire(AddHeroEventRegionMessage(region));
  });
  On<QxWorldMap_AddRegionMessage>([this](const auto& message) {
    constexpr const char* kind = "region with the same regionID";
    if (message.type == QxWorldMap_RiftRegionType::EpicRegion) {
      if (const auto region = Add(epicRegions_, message.region, kind))
        Queue(std::make_shared<AddEpicRegionMessage>(region));
    } else if (const auto region = Add(exploreRegions_, message.region, kind)) {
      Queue(std::make_shared<AddRegionMessage>(region));
    }
  });
  On<QxWorldMap_UpdateLastUsedTeamMessage>([this](const auto& message) {
    if (const auto region = GetActiveRegionForID(message.regionID))
      region->UpdateLastUsedTeam(message.lastUsedTeam);
    else
      Logger::Warning("OnUpdateLastUsedTeam: could not find region", Logger::LocalAndRemote);
  });
  On<QxWorldMap_RegionExploredMessage>([this](const auto& message) {
    const auto region = GetActiveRegionForID(message.regionID);
    if (!region)
      return Logger::Warning("could not finish exploring region " + message.regionID.ToString(),
                             Logger::LocalAndRemote);
    const auto rift = std::dynamic_pointer_cast<ExploreRegion>(region);
    if (!rift) return;
    rift->EnterExploredState();
    EventManager::Fire(ExploredRegionMessage(message.regionID));
  });
}

void WorldMap::ListenForProgress() {
  On<QxWorldMap_UpdateStoryProgressMessage>([this](const auto& message) {
    auto region = GetStoryRegionForKey(message.storyKey);
    const bool isNew = !region;
    if (isNew)
      region = storyRegions_.emplace_back(BaseRiftRegion::Make<StoryRegion>(message.storyRegion));
    else
      region->UpdateRegion(message.storyRegion);
    FireAndQueue(std::make_shared<UpdateStoryProgressMessage>(
        region, isNew, isNew ? std::string() : message.completedDifficulty, region->highestNodeIndex));
  });
  On<QxWorldMap_NodeCompletedMessage>(
      [this](const auto& message) { FireAndQueue(std::make_shared<CompletedNodeMessage>(message.nodeKey)); });
  On<QxWorldMap_UpdateTempleProgressMessage>([this](const auto& message) {
    templeProgress_[message.progress.templeRegionKey] = message.progress;
    EventManager::Fire(UpdateTempleProgressMessage(message.progress.templeRegionKey));
  });
  On<QxWorldMap_UpdateHeroRegionProgressMessage>([this](const auto& message) {
    for (const auto& region : heroEventRegions_)
      if (region->regionKey == message.heroRegionKey) region->highestNode = message.currentNodeIndex;
    EventManager::Fire(UpdateHeroRegionProgressMessage(message.heroRegionKey, message.currentNodeIndex));
  });
  On<QxWorldMap_UpdateCoopDungeonRegionProgressMessage>([this](const auto& message) {
    if (const auto region = GetCoopRegionForKey(message.coopRegionKey)) {
      const bool isWon = message.floorsDefeated > region->GetHighestPlayableNodeIndex();
      region->RefreshFloorsAttemptedDefeated(message.floorsAttempted, message.floorsDefeated);
      if (isWon && !message.leader.IsEmpty() && message.leader == account_.KesplayerGukey()) {
        const auto partner =
            std::ranges::find_if(message.participants, [&](const auto& id) { return id != message.leader; });
        EventManager::Fire(
            CoopFloorWonMessage(message.floorsDefeated, partner == message.participants.end() ? QxGukey() : *partner));
      }
    }
    EventManager::Fire(UpdateCoopDungeonRegionProgressMessage(message.coopRegionKey));
  });
}

void WorldMap::ListenForMine() {
  On<QxWorldMap_AddMineRegionMessage>([this](const auto& message) {
    if (const auto region = Replace(mineRegion_, message.mineRegion))
      Queue(std::make_shared<AddMineRegionMessage>(region));
    else
      Logger::Warning("mine region already exists");
  });
  On<QxWorldMap_MineWonMessage>(
      [this](const auto& message) { UpdateMine(message.mine, std::make_shared<MineWonMessage>(message.nodeID)); });
  On<QxWorldMap_MineLostMessage>([this](const auto& message) {
    UpdateMine(message.mine, std::make_shared<MineLostMessage>(message.nodeID, message.hasRewards));
  });
  On<QxWorldMap_ExpiredMineRegionMessage>([this](const auto& message) {
    if (mineRegion_ && mineRegion_->regionID == message.regionID)
      Queue(std::make_shared<ExpiredMineRegionMessage>(message.hasRewards));
    else
      Logger::Error("Mine region does not exist or match gukey", Logger::LocalOnly,
                    {{"gukey", message.regionID.ToString()}});
  });
  On<QxWorldMap_StartMineExpirationMessage>([this](const auto& message) {
    if (mineRegion_) mineRegion_->StartExpirationTask(message.expirationTask);
  });
}

void WorldMap::UpdateMine(const QxWorldMap_ServerMineNode& record, std::shared_ptr<const EventManagerEvent> notif) {
  if (!mineRegion_ || !mineRegion_->mineNode()) return;
  mineRegion_->mineNode()->UpdateHolder(record);
  mineRegion_->regionUpdatedDelegate.Call(*mineRegion_);
  Queue(std::move(notif));
}

}  // namespace corvane
