#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "account/FeatureManager.h"
#include "net/TapShieldType.h"
#include "protocol/account.h"

namespace corvane {

class QxGuild;
class QxGuildRequest;
struct PlayerGuild;

/// The player's guild, its members and the player's friends.
class AccountGuild final : public FeatureManager {
 public:
  explicit AccountGuild(ClientAccountData& account);
  ~AccountGuild() override;
  void Start(const LoginAccountData& login) override;
  void LocalPlayerDidLogin() override;

  bool HasGuild() const { return guild_ != nullptr; }
  /// Null without a guild. Screens may change it after a successful edit. Each update from the server replaces it.
  PlayerGuild* guildData() const { return guild_.get(); }
  const std::string& guildGrade() const { return guildGrade_; }  ///< the player's own grade, a name of QxGuild_Grade
  const std::string& guildLeaderGukey() const { return guildLeaderGukey_; }  ///< key of the owner as text
  bool HasGuildOfficerPriviledges() const;
  void setGuildData(std::optional<QxGuild> guild);
  /// Called after the player has left or the guild was disbanded.
  void removeGuildData();
  /// Reloads the guild from the server. Always calls back, with false if the server did not answer or refused.
  void reloadGuildInformation(std::function<void(bool success)> callback = nullptr);
  void OnGuildOwnerChanged(std::string_view newOwner);

  /// Receives the players who want to join, or null after a failure.
  using GuildRequestsCallback = std::function<void(bool success, const std::vector<QxGuildRequest>* requests)>;
  void GetGuildRequests(GuildRequestsCallback callback, TapShieldType shield);
  std::int32_t GetNumGuildRequests() const { return static_cast<std::int32_t>(guildRequests_.size()); }
  void RemoveGuildRequest(std::string_view playerID);
  /// Ids of closed guilds that the player has asked since the search for guilds was opened.
  std::set<std::string> askedGuilds;

  using Summaries = std::vector<QxAccount_PlayerSummary>;
  const Summaries& friendSummaries() const { return friendSummaries_; }  ///< the player is last
  const Summaries& guildmateSummaries() const { return guildmateSummaries_; }
  const Summaries& friendAndGuildmateSummaries() const { return friendAndGuildmateSummaries_; }  ///< sorted by name
  void refillFriendsAndGuildmates();

 private:
  void OnGuildXP(std::int32_t xp);
  void OnGuildGradeChanged();
  void OnGuildLevelUp();

  const ClientAccountData& account_;
  std::unique_ptr<PlayerGuild> guild_;
  std::string guildGrade_;
  std::string guildLeaderGukey_;
  std::map<std::string, QxGuildRequest, std::less<>> guildRequests_;  // by player
  Summaries friendSummaries_, guildmateSummaries_, friendAndGuildmateSummaries_;
};

}  // namespace corvane
