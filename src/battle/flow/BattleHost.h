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

/// What a battle asks of the game around it. `app/` fills it in; on its own a battle gets these plain answers.
class BattleHost {
 public:
  virtual ~BattleHost() = default;
  static BattleHost& Current();
  static void SetCurrent(std::shared_ptr<BattleHost> host);

  /// The level of the node that a mission is fought at; -1 when the map does not know it.
  virtual std::int32_t NodeLevel(const MissionInfo&) { return -1; }
  virtual std::shared_ptr<Character> FriendHero(const QxGukey& /*heroID*/) { return nullptr; }
  /// What the commander skills of a hero's owner give to a stat, in points or percent.
  virtual float CommanderSkill(const Character&, StatType) { return 0; }
  /// Calls back when the commander skills of another player are there, found or not.
  virtual void LoadCommanderSkills(const QxGukey& /*player*/, std::function<void()> onLoaded) { onLoaded(); }
  virtual bool IntroTutorialsCompleted() { return true; }
  /// A tutorial's mission lets a unit's initiative pass its end.
  virtual bool IsTutorialMission() { return false; }
  /// A screen waits for battles in the background, which may take more of each frame.
  virtual bool IsWaitingForSimulations() { return false; }
  virtual bool IsLowQualityDevice() { return false; }
  /// A tester has switched on that battles may be won at once.
  virtual bool InstantCompletionIsOn() { return false; }
  /// To which opponents on the path of the ancients are raised; 0 leaves them as they are.
  virtual std::int32_t PathOfTheAncientsRank() { return 0; }

  // --- who shows and records ---
  /// Opens the battle screen and calls back when it is ready for the first step.
  virtual void ShowBattle(std::shared_ptr<MissionInstance>,
                          std::function<void(std::shared_ptr<Stagehand>)> /*onReady*/) {}
  /// Who records a battle that is not shown; null: nobody.
  virtual std::shared_ptr<Stagehand> Recorder(std::shared_ptr<MissionInfo>, bool /*savesAlways*/, bool /*limitsSize*/) {
    return nullptr;
  }
  /// The battle is over, and its recording whole.
  virtual void KeepReplay(std::shared_ptr<ReplayData> /*recording*/) {}
  virtual void LeaveBattleScreen() {}

  // --- the result ---
  /// Calls back with how the player's guild stands, without a guild at once.
  virtual void LoadGuildConquest(TapShieldType, std::function<void(const GuildConquest&)> onLoaded) { onLoaded({}); }
  /// Says that the result cannot be sent and lets the player connect again. Calls back after each try that may be
  /// followed by another.
  virtual void AskToSendAgain(std::function<void(bool reconnected)> /*onTried*/) {}
  virtual void ShowRewards(std::shared_ptr<MissionInfo>, const QxMission_MissionResultsResponse&) {}
  /// Both texts may be localisation keys.
  virtual void ShowMessage(const std::string& /*title*/, const std::string& /*message*/,
                           std::function<void()> /*onConfirmed*/) {}
  /// Of a duel: a second later, when the last blow has been seen. Leaves the battle screen afterwards.
  virtual void ShowReplayComplete(std::shared_ptr<MissionInfo>, bool /*victory*/) {}
};

}  // namespace corvane
