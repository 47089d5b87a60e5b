#pragma once

#include <functional>
#include <memory>
#include <string>

#include "foundation/QxGukey.h"
#include "gamedata/StatType.h"

namespace corvane {

class Character;
class MissionInfo;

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
};

}  // namespace corvane
