/*
 * Declares the game's side of the BattleHost interface, through which battles reach players,
 * screens, replays and the connection. The one state it keeps is the reason of a failed
 * reconnection, carried from one AskToSendAgain to the next.
 */
#pragma once

#include "battle/flow/BattleHost.h"

namespace corvane {

/// Provides the services that battles need from the game.
class GameAroundBattles final : public BattleHost {
 public:
  std::int32_t NodeLevel(const MissionInfo& info) override;
  std::shared_ptr<Character> FriendHero(const QxGukey& heroID) override;
  float CommanderSkill(const Character& hero, StatType stat) override;
  void LoadCommanderSkills(const QxGukey& player, std::function<void()> onLoaded) override;
  bool IntroTutorialsCompleted() override;
  bool IsTutorialMission() override;
  bool IsWaitingForSimulations() override;
  bool IsLowQualityDevice() override;
  std::int32_t PathOfTheAncientsRank() override;

  void ShowBattle(std::shared_ptr<MissionInstance> battle,
                  std::function<void(std::shared_ptr<Stagehand>)> onReady) override;
  // Null unless savesAlways is set.
  std::shared_ptr<Stagehand> Recorder(std::shared_ptr<MissionInfo> info, bool savesAlways, bool limitsSize) override;
  void KeepReplay(std::shared_ptr<ReplayData> recording) override;
  void ShowReplayComplete(std::shared_ptr<MissionInfo> info, bool victory) override;
  void LeaveBattleScreen() override;
  void Reconnect() override;
  // onLoaded may run before this returns, and gets an empty conquest if none can be loaded.
  void LoadGuildConquest(TapShieldType shield, std::function<void(const GuildConquest&)> onLoaded) override;
  // onTried is not called if the login demands new assets or another version of the game.
  void AskToSendAgain(std::function<void(bool reconnected)> onTried) override;
  void ShowRewards(std::shared_ptr<MissionInfo> info, const QxMission_MissionResultsResponse& results) override;
  void ShowMessage(const std::string& title, const std::string& message, std::function<void()> onConfirmed) override;

 private:
  std::string whyNotSent_;  ///< why the last attempt to reconnect failed; shown with the next question
};

}  // namespace corvane
