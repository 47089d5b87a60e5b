#pragma once

#include "features/tutorial/TutorialXML.h"

// The commands that steer the script itself. Fields are named as scripts write them, but for their letter case.

namespace corvane {

struct TutorialSignal;

/// Until any one of what it names has come true.
struct TutorialCommand_Wait final : TutorialCommandBase {
  float duration = 0;
  std::string panelOpen, panelOpenAnywhere, panelClose, event;
  std::vector<std::string> deathSpawner;  ///< the places whose deaths count
  std::int32_t deathCount = 0, enemyAttacks = 0, playerAttacks = 0, winStage = 0, startStage = 0;
  std::int32_t selectedCharacters = 0;
  std::string summonHero, upgradeBuilding;  ///< or "any"
  TutorialFlag loadingScreen;
  std::string tutorial;
  TutorialFlag fusionComplete, itemEquipped, itemUpgraded;
  TutorialFlag showInputShield, showInputShieldClear;
  std::string waitForStoreTransaction, waitForStoreOffer, regionKey, codeSignal;
  TutorialFlag ignoreCharacterInput;

  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
  bool IsOver(TutorialInstance& run) const override;
  /// Whether it is one of those that the script waits for.
  bool Counts(const TutorialSignal& signal) const;
};

struct TutorialCommand_Label final : TutorialCommandBase {
  std::string label;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override { return Outcome::Done; }
};

/// Goes on behind a later label if its condition holds: the first that is written decides.
struct TutorialCommand_Jump final : TutorialCommandBase {
  std::string label, forHero, ifSlotEquipped, ifSlotUpgraded, ifBuildingBuilt, ifHasHero, ifExploringRegion;
  TutorialFlag ifUsedFreeRename;
  std::string ifQuestActive, ifQuestInactive;
  std::int32_t ifHeroCount = 0, ifHeroCountGreaterThan = 0, ifEpicCoreCount = 0;
  std::string ifStoryNodeUnlocked;

  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;

 private:
  bool Holds() const;
  std::optional<bool> HoldsForHeroes() const;  ///< nothing when there is none to look at
  bool IsStoryNodeUnlocked() const;
};

struct TutorialCommand_PlayTutorial final : TutorialCommandBase {
  std::string tutorialID;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
};

/// From here on the script leads on from the battle.
struct TutorialCommand_ControlMissionExit final : TutorialCommandBase {
  Outcome Execute(TutorialInstance& run) const override;
};

struct TutorialCommand_DebugEndScript final : TutorialCommandBase {
  Outcome Execute(TutorialInstance& run) const override;
};

struct TutorialCommand_DebugLog final : TutorialCommandBase {
  std::string msg;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
};

}  // namespace corvane
