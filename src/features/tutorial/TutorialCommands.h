#pragma once

#include "features/tutorial/TutorialXML.h"

// Commands that control the script itself. Fields have the names of the attributes in scripts, apart from letter case.

namespace corvane {

struct TutorialSignal;

/// Waits until any of the given conditions is true.
struct TutorialCommand_Wait final : TutorialCommandBase {
  float duration = 0;
  std::string panelOpen, panelOpenAnywhere, panelClose, event;
  std::vector<std::string> deathSpawner;  ///< only deaths at these positions count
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
  /// Returns true if the script waits for this signal.
  bool Counts(const TutorialSignal& signal) const;
};

struct TutorialCommand_Label final : TutorialCommandBase {
  std::string label;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override { return Outcome::Done; }
};

/// Continues after a later label if the condition is true. If a script gives several conditions, the first in the order
/// of `Holds` decides.
struct TutorialCommand_Jump final : TutorialCommandBase {
  std::string label, forHero, ifSlotEquipped, ifSlotUpgraded, ifBuildingBuilt, ifHasHero, ifExploringRegion;
  TutorialFlag ifUsedFreeRename;
  std::string ifQuestActive, ifQuestInactive;
  std::int32_t ifHeroCount = 0, ifHeroCountGreaterThan = 0, ifEpicCoreCount = 0;
  std::string ifStoryNodeUnlocked;
  std::string ifElement;  ///< name of a visible part

  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;

 private:
  bool Holds() const;
  std::optional<bool> HoldsForHeroes() const;  ///< nothing if there is no such hero
  bool IsStoryNodeUnlocked() const;
};

struct TutorialCommand_PlayTutorial final : TutorialCommandBase {
  std::string tutorialID;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
};

/// From now on the script decides what follows the battle.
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
