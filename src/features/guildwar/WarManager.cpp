#include "features/guildwar/WarManager.h"

#include <limits>

#include "account/AccountGuild.h"
#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/PlayerGuild.h"
#include "engine/Driver.h"
#include "features/chat/ChatManager.h"
#include "features/guildwar/DefenseEvents.h"
#include "features/guildwar/events.h"
#include "features/store/StoreManager.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "net/CommsManager.h"
#include "protocol/guild.h"

namespace corvane {

// --- messages of the server ---

template <class War>
template <class Message, class Handler>
void WarManager<War>::OnPush(Handler handler) {
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<Message>([this, handler](const Message& message) {
    lastMessage_ = engine::Driver::Current().UnscaledTime();
    if (guildWar_) handler(message);
  }));
}

template <class War>
void WarManager<War>::LocalPlayerDidLogin() {
  maintenanceActive_ = false;  // it may have ended while the connection was lost
  WhileLoggedIn(
      CommsManager::Instance().AddServerMessageListener<typename War::RefreshState>([this](const auto& state) {
        lastMessage_ = engine::Driver::Current().UnscaledTime();
        if (!state.success) return;
        maintenanceActive_ = false;
        Take(state);
      }));
  OnPush<typename War::RefreshTerritory>([this](const auto& message) {
    guildWar_->updateTerritory(message.territory);
    EventManager::Fire(WarTerritoryRefreshed<War>(message.territory.territoryID));
  });
  OnPush<typename War::RefreshNode>([this](const auto& message) {
    guildWar_->updateNode(message.node);
    EventManager::Fire(WarNodeRefreshed<War>(message.node.territoryID, message.node.nodeID));
  });
  OnPush<typename War::MajorityChanged>([this](const auto& change) { OnMajorityChanged(change); });
  WhileLoggedIn(CommsManager::Instance().AddServerMessageListener<typename War::Maintenance>([this](const auto&) {
    lastMessage_ = engine::Driver::Current().UnscaledTime();
    maintenanceActive_ = true;
  }));
}

/// The state does not contain the busy heroes, so the data of the same war is kept.
template <class War>
template <class State>
void WarManager<War>::Take(const State& state) {
  if (!guildWar_ || guildWar_->GetActivityID() != state.war.activityID)
    guildWar_ = std::make_unique<typename War::Data>();
  guildWar_->setWar(state.war, WarTimes(state));
  guildWar_->events = state.events;
  guildWar_->messages = state.messages;
  account_.Get<DefenseEvents>().Add(state.events);
  account_.Get<StoreManager>().RequestOffers();
  EventManager::Fire(WarRefreshed<War>());
}

template <class War>
void WarManager<War>::LoadGuildWar(OnGuildWarLoaded callback, TapShieldType shield) {
  const auto take = [this, callback](ResponseResult result, const auto* state) {
    if (state) lastMessage_ = engine::Driver::Current().UnscaledTime();
    const bool success = state && state->success;
    if (success) Take(*state);
    if (callback) callback(success, state ? state->failReasonStr : Localized("guildwar_failed_to_load_war"));
    if (result == ResponseResult::FAILURE && !callback)
      AskAgainLater(*this, [this] { LoadGuildWar(nullptr, TapShieldType::None); });
  };
  typename War::GetStateRequest request;
  if (callback) return AskAcrossReconnects(*this, request, {.shield = shield}, take);
  CommsManager::Instance().Request(request, {.shield = shield}, Bound(this, take));  // each login asks again
}

template <class War>
double WarManager<War>::TimeSinceLastGuildWarStatusMessageReceived() const {
  return lastMessage_ ? engine::Driver::Current().UnscaledTime() - *lastMessage_
                      : std::numeric_limits<double>::infinity();
}

/// The player who took the territory reports it in the chat, with the name of the previous guild.
template <class War>
void WarManager<War>::OnMajorityChanged(const typename War::MajorityChanged& change) {
  if (change.conqueringPlayerGukey != account_.KesplayerGukey()) return;
  const auto tell =
      [territory = guildWar_->getUnlocalizedNameForTerritory(change.territoryID)](const std::string& previousGuild) {
        EventManager::Fire(GuildWarNews(GuildWarNews::Kind::TerritoryTaken, territory, previousGuild));
      };
  if (change.oldControllingGuildGukey.IsEmpty()) return tell("");
  GlobalDataCache::getGuildData(
      {change.oldControllingGuildGukey.ToString()},
      [tell](bool success, const std::vector<const QxGuild_Summary*>& guilds) {
        if (success && !guilds.empty() && guilds.front()) tell(guilds.front()->name);
      },
      TapShieldType::None);
}

// --- access for screens and for other features ---

template <class War>
engine::Color WarManager<War>::getColorForGuild(const QxGukey& guildID) const {
  const std::int32_t index = guildWar_ ? guildWar_->getIndexForGuild(guildID) : -1;
  return index >= 0 && index < std::ssize(guildColors) ? guildColors[index] : neutralColor;
}

template <class War>
bool WarManager<War>::TakesPart() const {
  const PlayerGuild* own = account_.Get<AccountGuild>().guildData();
  return own && guildWar_->getGuildInfo(own->guildID);
}

template <class War>
void WarManager<War>::AddOccupiedItems(std::vector<QxGukey>& ids) const {
  if (!guildWar_ || !TakesPart()) return;  // heroes stay at war during maintenance
  const std::vector<QxGukey> busy = guildWar_->GetOccupiedItemIDs();
  ids.insert(ids.end(), busy.begin(), busy.end());
}

template class WarManager<FirstWar>;
template class WarManager<SecondWar>;

void GuildWarManager::LocalPlayerDidLogin() {
  WarManager::LocalPlayerDidLogin();
  OnPush<QxGuildWar_RefreshOccupiedIDsMessage>([this](const auto& message) { guildWar_->SetOccupiedIDs(message.ids); });
  // Both wars share the chat room of the first.
  WhileLoggedIn(EventManager::Listen<GuildWarRefreshMessage>(
      [this](const auto&) { account_.Get<ChatManager>().JoinGuildWarChat(guildWar_->GetActivityID().ToString()); }));
  LoadGuildWar(nullptr, TapShieldType::None);
}

void GuildWar2Manager::LocalPlayerDidLogin() {
  WarManager::LocalPlayerDidLogin();
  OnPush<QxGuildWar2_RefreshDeployingAirshipsMessage>([this](const auto& message) {
    guildWar_->UpdateDeployingAirships(message.deployingAirships);
    EventManager::Fire(GuildWar2DeployingAirshipsRefreshedMessage());
  });
  OnPush<QxGuildWar2_CharacterDamageUpdatedMessage>([this](const auto& message) {
    if (message.playerID != account_.KesplayerGukey())
      return Logger::Error(
          "got update damage data message for wrong player", Logger::LocalAndRemote,
          {{"clientPlayer", account_.KesplayerGukey().ToString()}, {"messagePlayer", message.playerID.ToString()}});
    guildWar_->UpdateCharacterDamage(message.characterDamageData);
    EventManager::Fire(QxGuildWar2CharacterDamageUpdatedMessage());
  });
  if (guildWar_) LoadGuildWar(nullptr, TapShieldType::None);  // refresh after a reconnect
}

}  // namespace corvane
