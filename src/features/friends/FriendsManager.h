#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "account/FeatureManager.h"
#include "net/TapShieldType.h"
#include "protocol/friends.h"

namespace corvane {

class Character;
enum class MissionType : std::int32_t;

/// The player's friends, their invitations, today's gifts, and the heroes that friends lend.
class FriendsManager final : public FeatureManager {
 public:
  explicit FriendsManager(ClientAccountData&) {}
  ~FriendsManager() override;
  void Start(const LoginAccountData& login) override;
  void LocalPlayerDidLogin() override;
  void AddFriends(std::vector<QxAccount_PlayerSummary>& friends) const override;

  // --- friends and invitations; records are valid until the list changes ---
  const std::vector<QxFriends_FriendInfo>& GetFriends() const { return friends_; }
  std::int32_t GetNumFriends() const { return static_cast<std::int32_t>(friends_.size()); }
  std::int32_t GetMaxNumFriends() const { return maxNumFriends_; }
  const std::vector<QxFriends_InvitationInfo>& GetReceivedInvitations() const { return receivedInvitations_; }
  std::int32_t GetNumReceivedInvitations() const { return static_cast<std::int32_t>(receivedInvitations_.size()); }
  enum class FriendshipStatus : std::int32_t { None, Friend, Sent, Received };
  /// Players who were invited by the player count as `None`.
  FriendshipStatus GetFriendshipStatus(const QxGukey& player) const;

  // Failures are shown to the player. Callbacks are only called after a success.
  /// Calls during a running request share its answer.
  void RequestListFriends(std::function<void()> callback, TapShieldType shield);
  void RequestListInvitations(std::function<void()> callback = nullptr);

  /// `onSuccess` and `onTimeout` replace the usual dialog. Refusals are always explained to the player.
  struct InvitationCallbacks {
    std::function<void()> onSuccess = nullptr;
    std::function<void()> onFailure = nullptr;
    std::function<void()> onTimeout = nullptr;
  };
  void RequestCreateInvitation(const QxAccount_PlayerSummary& player, InvitationCallbacks callbacks);

  // --- gifts: one per friend and day, if enabled by the server ---
  bool CanGift(std::string_view playerID) const;
  bool CanSendGifts() const;
  void SendGift(std::string_view playerID);
  void SendGiftAll();

  // --- heroes lent by friends: one use per friend and day ---
  struct RepresentativeHeroInfo {
    std::shared_ptr<Character> hero;
    std::string playerID;
  };
  const std::vector<RepresentativeHeroInfo>& GetFriendsRepresentativeHeroes() const;
  std::vector<RepresentativeHeroInfo> GetFriendsUseableRepresentativeHeroes() const;
  /// Returns the IDs of heroes that cannot be borrowed now.
  std::vector<QxGukey> GetFriendsUsedRepresentativeHeroes() const;
  std::shared_ptr<Character> GetFriendHeroForHeroID(const QxGukey& heroID) const;
  const QxAccount_PlayerSummary* GetFriendSummaryForHeroID(const QxGukey& heroID) const;
  std::int32_t GetHeroesUsed() const;  ///< today
  std::int32_t GetMaxHeroUsage() const { return maxHeroesUsage_; }
  static bool CanUseFriendHeroes(MissionType mission);
  /// Returns when borrowed heroes are available again.
  static DateTime GetNextReset();

  // --- hero lent by the player ---
  const QxGukey& GetLocalRepresentativeHeroGukey() const { return localRepresentativeHeroGukey_; }
  /// Calls back after any answer, even if the server refuses.
  void RequestSetRepresentative(const Character& hero, std::function<void()> callback = nullptr);

 private:
  void TakeFriends(QxFriends_ListFriendsResponse& response);
  void Lend(const QxGukey& heroID);
  template <class Request>
  void Gift(Request request);
  const RepresentativeHeroInfo* FindLent(const QxGukey& heroID) const;

  std::int32_t maxNumFriends_ = 50;
  std::int32_t maxHeroesUsage_ = 15;
  std::vector<QxFriends_FriendInfo> friends_;
  std::vector<QxFriends_InvitationInfo> receivedInvitations_;
  bool requestingFriends_ = false;
  std::vector<std::function<void()>> waitingForFriends_;

  /// Data that is valid for 24 hours after `rollover`.
  struct Day {
    DateTime rollover;
    std::vector<std::string> players;
    bool Has(std::string_view playerID) const;
    std::size_t Count() const { return IsOver() ? 0 : players.size(); }
    bool IsOver() const;
  };
  Day gifts_;
  Day heroesUsed_;
  QxGukey localRepresentativeHeroGukey_;
  mutable std::vector<RepresentativeHeroInfo> representativeHeroes_;  // created on first use
  mutable bool hasMadeHeroes_ = false;
};

}  // namespace corvane
