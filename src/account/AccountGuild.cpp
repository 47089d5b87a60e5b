#include "account/AccountGuild.h"

#include <algorithm>

#include "account/AskAgain.h"
#include "account/ClientAccountData.h"
#include "account/GlobalDataCache.h"
#include "account/LoginAccountData.h"
#include "account/PlayerGuild.h"
#include "account/events.h"
#include "account/items/ItemTexts.h"
#include "engine/ui/RichText.h"
#include "foundation/Culture.h"
#include "foundation/Logger.h"
#include "gamedata/GuildLookups.h"
#include "net/CommsManager.h"
#include "protocol/account.h"
#include "session/Dialogs.h"

namespace corvane {
namespace {

constexpr std::string_view Officer = convertToString(QxGuild_Grade::officer);
constexpr std::string_view Owner = convertToString(QxGuild_Grade::owner);

}  // namespace

AccountGuild::AccountGuild(ClientAccountData& account) : account_(account) {}
AccountGuild::~AccountGuild() = default;

void AccountGuild::Start(const LoginAccountData& login) { setGuildData(login.guild); }

bool AccountGuild::HasGuildOfficerPriviledges() const { return guildGrade_ == Officer || guildGrade_ == Owner; }

void AccountGuild::setGuildData(std::optional<QxGuild> guild) {
  GlobalDataCache::removePlayerSummary(account_.KesplayerGukey().ToString());  // the summary contains the guild
  if (!guild || !guild_ || guild_->guildID != guild->guildID) guildRequests_.clear();
  askedGuilds.clear();
  if (!guild) {
    guild_ = nullptr;
    guildLeaderGukey_.clear();
    guildGrade_.clear();
    return refillFriendsAndGuildmates();
  }
  guild_ = std::make_unique<PlayerGuild>(std::move(*guild));
  if (const QxGuildMembership* own = guild_->FindMember(account_.KesplayerGukey().ToString())) guildGrade_ = own->grade;
  const auto owner = std::ranges::find(guild_->members, Owner, &QxGuildMembership::grade);
  if (owner != guild_->members.end()) guildLeaderGukey_ = owner->playerID;

  GlobalDataCache::addGuildSummary(*guild_);
  std::vector<std::string> members;
  for (const QxGuildMembership& member : guild_->members) members.push_back(member.playerID);
  GlobalDataCache::getPlayerData(members, Bound(this, [this](bool, const auto&) { refillFriendsAndGuildmates(); }),
                                 TapShieldType::None, true);  // always reload them, because names and other data change
  GetGuildRequests(nullptr, TapShieldType::None);
}

void AccountGuild::removeGuildData() {
  setGuildData(std::nullopt);
  EventManager::Fire(PlayerGuildInformationChanged());
}

void AccountGuild::reloadGuildInformation(std::function<void(bool success)> callback) {
  const auto take = [this](QxGuild_GetMyGuildInfoResponse* response) {
    if (!response || !response->success) return false;
    const bool hadGuild = HasGuild();
    const bool hasGuild = !response->guild.guildID.IsEmpty();
    if (!hasGuild && !hadGuild) return true;  // also true if the player has just left the guild
    setGuildData(hasGuild ? std::optional(std::move(response->guild)) : std::nullopt);
    EventManager::Fire(PlayerGuildInformationChanged());
    if (hasGuild != hadGuild || response->membershipChangedStatus != QxGuild_MembershipChangedStatus::Unchanged)
      EventManager::Fire(GuildMembershipChanged(hasGuild));
    return true;
  };
  CommsManager::Instance().Request(
      QxGuild_GetMyGuildInfoRequest(), {.shield = TapShieldType::None},
      Bound(this, [take, callback = std::move(callback)](ResponseResult, QxGuild_GetMyGuildInfoResponse* response) {
        const bool success = take(response);
        if (callback) callback(success);
      }));
}

void AccountGuild::OnGuildOwnerChanged(std::string_view newOwner) {
  QxGuildMembership* member = guild_ ? guild_->FindMember(newOwner) : nullptr;
  if (!member) return;
  if (QxGuildMembership* before = guild_->FindMember(guildLeaderGukey_)) before->grade = Officer;
  member->grade = Owner;
  guildLeaderGukey_ = newOwner;
  if (const auto* own = guild_->FindMember(account_.KesplayerGukey().ToString())) guildGrade_ = own->grade;
}

void AccountGuild::GetGuildRequests(GuildRequestsCallback callback, TapShieldType shield) {
  const auto take = [this, callback = std::move(callback)](ResponseResult, const auto* response) {
    const bool success = response && response->success;
    if (success) {
      guildRequests_.clear();
      for (const QxGuildRequest& request : response->requests) guildRequests_[request.playerID] = request;
    }
    if (!response) Dialogs::Current().PresentBasicConnectionErrorDialog("");
    if (callback) callback(success, success ? &response->requests : nullptr);
  };
  AskAcrossReconnects(*this, QxGuild_GetGuildRequestsRequest(), {.shield = shield}, take);
}

void AccountGuild::RemoveGuildRequest(std::string_view playerID) {
  const auto found = guildRequests_.find(playerID);
  if (found != guildRequests_.end()) guildRequests_.erase(found);
}

void AccountGuild::LocalPlayerDidLogin() {
  CommsManager& comms = CommsManager::Instance();
  const auto on = [&]<class Message>(std::function<void(const Message&)> handle) {
    WhileLoggedIn(comms.AddServerMessageListener<Message>(std::move(handle)));
  };
  on(std::function([this](const QxGuild_GuildXPUpdateMessage& message) { OnGuildXP(message.guildXPTotal); }));
  on(std::function([this](const QxGuild_GuildMaxNumMembersUpdateMessage& message) {
    if (guild_ && guild_->maxMembers < message.maxNumMembers) reloadGuildInformation();
  }));
  on(std::function([this](const QxGuild_GuildMembershipChangedMessage&) { reloadGuildInformation(); }));
  on(std::function([this](const QxGuild_GuildGradeChangedMessage&) { OnGuildGradeChanged(); }));
  on(std::function([this](const QxGuild_LevelUpMessage&) { OnGuildLevelUp(); }));
  WhileLoggedIn(EventManager::Listen<FriendsUpdated>([this](const FriendsUpdated&) { refillFriendsAndGuildmates(); }));
}

void AccountGuild::OnGuildXP(std::int32_t xp) {
  if (!guild_ || guild_->xp == xp) return;
  const std::int32_t earlier = std::exchange(guild_->xp, xp);
  if (GuildLevelForXP(xp) > GuildLevelForXP(earlier))
    reloadGuildInformation();
  else
    EventManager::Fire(PlayerGuildInformationChanged());
}

void AccountGuild::OnGuildGradeChanged() {
  const bool wasOwner = guildGrade_ == Owner;
  reloadGuildInformation([this, wasOwner](bool success) {
    if (!success || !guild_ || wasOwner || guildGrade_ != Owner) return;
    Dialogs::Current().PresentMessage(
        "guild_promoted_owner_title",
        Localized("guild_promoted_owner_message", {engine::RichText::Verbatim(guild_->name)}));
  });
}

void AccountGuild::OnGuildLevelUp() {
  // The request must contain all current settings of the guild.
  reloadGuildInformation([this](bool success) {
    if (!success || !guild_) return;
    CommsManager::Instance().Request(guild_->Settings(), {}, [](ResponseResult, QxGuild_UpdateGuildResponse*) {});
  });
}

void AccountGuild::refillFriendsAndGuildmates() {
  const std::string own = account_.KesplayerGukey().ToString();
  guildmateSummaries_.clear();
  if (guild_)
    for (const QxGuildMembership& member : guild_->members) {
      if (const auto* summary = GlobalDataCache::getPlayerData(member.playerID))
        guildmateSummaries_.push_back(*summary);
    }
  else if (const auto* summary = GlobalDataCache::getPlayerData(own))
    guildmateSummaries_.push_back(*summary);

  friendSummaries_.clear();
  account_.AddFriends(friendSummaries_);

  friendAndGuildmateSummaries_ = guildmateSummaries_;
  std::ranges::copy(friendSummaries_, std::back_inserter(friendAndGuildmateSummaries_));
  std::set<std::string> known;
  std::erase_if(friendAndGuildmateSummaries_,
                [&](const auto& summary) { return !known.insert(summary.playerID).second; });
  const Culture& culture = Culture::Current();
  std::ranges::sort(friendAndGuildmateSummaries_,
                    [&](const auto& a, const auto& b) { return culture.Compare(a.accountName, b.accountName) < 0; });
  if (const auto* summary = GlobalDataCache::getPlayerData(own)) friendSummaries_.push_back(*summary);
}

}  // namespace corvane
