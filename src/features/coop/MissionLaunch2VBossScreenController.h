#pragma once

#include "features/coop/CoopLaunchScreenResult.h"
#include "features/launch/MissionLaunchBaseScreenController.h"
#include "foundation/DateTime.h"

namespace corvane {

class ChatCoopDialogController;
class CoopLobbySlot;

/// "MissionLaunchCoop2VBoss": the lobby for a co-op battle of two players. The server manages the room, its players and
/// the start of the battle. The lobby shows that state and reports the player's choices.
class MissionLaunch2VBossScreenController final : public MissionLaunchBaseScreenController {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void ScreenDidAppear() override;
  void EndScreen() override;

  /// Enters a room that the player has created or joined. `onResult` is called when the battle starts, after the lobby
  /// has closed.
  void Enter(const QxMultiplayer_State& room, std::shared_ptr<const MissionXML> mission,
             CoopLaunchScreenResultDelegate onResult);

 private:
  using Slot = engine::Ref<CoopLobbySlot>;

  // --- room ---
  void OnRoomState(const QxMultiplayer_State& room);
  const QxMultiplayer_Team* TeamOf(const QxGukey& player) const;  ///< null if not in the room
  bool IsLocalPlayerLeader() const;
  const Slot& Own() const { return IsLocalPlayerLeader() ? leader_ : follower_; }
  const Slot& Other() const { return IsLocalPlayerLeader() ? follower_ : leader_; }
  bool CanBeReady() const;
  void SetReady(bool ready);
  void OnPartnerChanged(const QxGukey& before);
  /// Requests the room's state after a reconnect, since the room may no longer exist.
  engine::Routine AskForRoom();
  void Invite() const;
  /// Also tells the player whether the invitation has arrived.
  engine::Routine InviteAgain();
  /// Closes the lobby and tells the player why.
  void LeaveBecause(const char* title, const std::string& message);

  // --- teams: in CoopTeams.cpp ---
  Rules<CharacterFilter> CharacterFilters() const override;
  void toggleCharacter(const Hero& hero, bool selected) override;
  void OnTeamChanged() override;
  void OnTabSelected(const TabButton& tab) override;
  const char* TabPreference() const override { return "CoopLaunchTab"; }
  void ReportTeam();
  void TakeTeam(const QxMultiplayer_Team& team);
  void ShowPartnersTeam();
  void ShowPartnersBarracks(Heroes heroes);
  void ShowLeaders();
  void LockTeam(bool locked);
  engine::Routine FollowPartner();

  // --- start: in CoopLobbyStart.cpp ---
  engine::Routine RefreshClock();
  /// Returns false after the lobby has closed.
  bool Tick();
  bool GetReadyToStartBattle();
  void StartBattle();
  void CheckRequirements(OnRequirementsMet then, std::function<void()> onFailure) override;
  void HandOver(const MissionLaunchScreenResult& launch);

  Slot leader_, follower_;
  engine::Ref<engine::Button> cancelButton_, inviteButton_;
  engine::RoutineHandle inviting_, asking_;
  engine::Ref<engine::Text> countDownTimer_;
  engine::Ref<TabButton> partnerTab_;
  engine::Ref<ChatCoopDialogController> chat_;

  CoopLaunchScreenResultDelegate onResult_;
  QxMultiplayer_State room_;
  JsonObject metaData_;
  std::int32_t difficulty_ = 1;  // number of the floor, from 1
  std::optional<DateTime> battleStart_;
  std::int32_t reportID_ = 0;      // of the next report
  std::vector<QxGukey> reported_;  // one key per slot
  QxMultiplayer_Team shownTeam_;   // the partner's
  bool isReady_ = false;           // as last sent to the server
  bool knowsRoom_ = true;
  bool leavesRoom_ = true;
  bool isLocked_ = false;
  bool hasToldOfMissingTeam_ = false;
  bool gameAttemptedToStart_ = false;
};

}  // namespace corvane
