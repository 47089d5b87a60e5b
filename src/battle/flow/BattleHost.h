#pragma once

#include <functional>
#include <memory>
#include <string>

#include "battle/flow/GuildConquest.h"
#include "foundation/QxGukey.h"
#include "gamedata/StatType.h"
#include "net/TapShieldType.h"

namespace corvane {

class Character;
class MissionInfo;
class MissionInstance;
class QxMission_MissionResultsResponse;
class ReplayData;
class Stagehand;

/// Services that battles need from the game. Implemented in `app/`. The defaults are for battles without a game.
class BattleHost {
 public:
  virtual ~BattleHost() = default;
  static BattleHost& Current();
  static void SetCurrent(std::shared_ptr<BattleHost> host);

  /// Returns the level of the mission's node, or -1 if it is unknown.
  virtual std::int32_t NodeLevel(const MissionInfo&) { return -1; }
  virtual std::shared_ptr<Character> FriendHero(const QxGukey& /*heroID*/) { return nullptr; }
  /// Returns the bonus from commander skills of the hero's owner, in points or percent.
  virtual float CommanderSkill(const Character&, StatType) { return 0; }
  /// Loads another player's commander skills. Always calls back.
  virtual void LoadCommanderSkills(const QxGukey& /*player*/, std::function<void()> onLoaded) { onLoaded(); }
  virtual bool IntroTutorialsCompleted() { return true; }
  /// In missions of tutorials, the initiative of a unit may exceed its limit.
  virtual bool IsTutorialMission() { return false; }
  /// True if a screen is waiting for background battles. They may then use more time per frame.
  virtual bool IsWaitingForSimulations() { return false; }
  virtual bool IsLowQualityDevice() { return false; }
  /// True if a tester has enabled instant victories.
  virtual bool InstantCompletionIsOn() { return false; }
  /// Returns the rank for opponents on the path of the ancients. 0 leaves them unchanged.
  virtual std::int32_t PathOfTheAncientsRank() { return 0; }

  // --- display and recording ---
  /// Opens the battle screen and calls back when it is ready.
  virtual void ShowBattle(std::shared_ptr<MissionInstance>,
                          std::function<void(std::shared_ptr<Stagehand>)> /*onReady*/) {}
  /// Returns a recorder for a battle that is not shown, or null.
  virtual std::shared_ptr<Stagehand> Recorder(std::shared_ptr<MissionInfo>, bool /*savesAlways*/, bool /*limitsSize*/) {
    return nullptr;
  }
  /// Stores the recording of a completed battle.
  virtual void KeepReplay(std::shared_ptr<ReplayData> /*recording*/) {}
  virtual void LeaveBattleScreen() {}
  /// Starts reconnecting again if all attempts have failed.
  virtual void Reconnect() {}

  // --- the result ---
  /// Calls back with the progress of the player's guild. Without a guild it calls back immediately.
  virtual void LoadGuildConquest(TapShieldType, std::function<void(const GuildConquest&)> onLoaded) { onLoaded({}); }
  /// Tells the player that the result cannot be sent and offers to reconnect. Calls back after each attempt that allows
  /// another one.
  virtual void AskToSendAgain(std::function<void(bool reconnected)> /*onTried*/) {}
  virtual void ShowRewards(std::shared_ptr<MissionInfo>, const QxMission_MissionResultsResponse&) {}
  /// Both texts can be localisation keys.
  virtual void ShowMessage(const std::string& /*title*/, const std::string& /*message*/,
                           std::function<void()> /*onConfirmed*/) {}
  /// Shows the end of a duel one second later, so that the last blow is visible. Then leaves the battle screen.
  virtual void ShowReplayComplete(std::shared_ptr<MissionInfo>, bool /*victory*/) {}
};

}  // namespace corvane
