#pragma once

#include "features/tutorial/TutorialHighlights.h"

// Commands that affect the game.

namespace corvane {

class CharacterBillboard;

// --- battles; commands for the current battle do nothing without one ---

/// A unit, given by its position.
struct TutorialUnit {
  EntityTeamType team = EntityTeamType::Player;
  std::string spawner = "1";
  /// Returns the billboard of the unit, or null if the position is empty. Throws FormatError if the position is not a
  /// number.
  CharacterBillboard* Marker() const;
};

struct TutorialCommand_PlayAnimation final : TutorialCommandBase {
  TutorialUnit entity;
  std::string animation;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

/// The target belongs to the other team.
struct TutorialCommand_PlayCameraSequence final : TutorialCommandBase {
  TutorialUnit attacker;
  std::string targetSpawner = "1", cameraSequence;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_HideCharacter final : TutorialCommandBase {
  TutorialUnit entity;
  bool hide = true, doFade = false;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_PauseCombat final : TutorialCommandBase {
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_UnpauseCombat final : TutorialCommandBase {
  TutorialFlag autoplay;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_ModifyMission final : TutorialCommandBase {
  std::string missionID;  ///< changes only this mission, except that autoplay is reset in any
  TutorialFlag disableRewards, disableVictoryScreen, resetAutoplay, resetAutoplaySpeed;
  std::string setHeroArrowVisibility;  ///< "1" or "0"
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_ModifyCharacter final : TutorialCommandBase {
  std::string heroID;
  std::string abilityCameraPct;  ///< for example "knight_slash:100"
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_SetMissionVisualizerFlag final : TutorialCommandBase {
  std::vector<std::string> id;
  std::string value;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

/// Starts a battle of the story with the player's last team.
struct TutorialCommand_LaunchNodeMission final : TutorialCommandBase {
  std::string regionKey, nodeKey;
  std::vector<std::string> requiredHeroes;  ///< fight if there is no last team
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_ExitMission final : TutorialCommandBase {
  Outcome Execute(TutorialInstance&) const override;
};

// --- screens ---

struct TutorialCommand_HideUIElement : TutorialCommandBase {
  std::vector<std::string> id;  ///< names of elements, or how they start
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override { return SetActive(false); }

 protected:
  Outcome SetActive(bool active) const;
};
struct TutorialCommand_ShowUIElement final : TutorialCommand_HideUIElement {
  Outcome Execute(TutorialInstance&) const override { return SetActive(true); }
};

struct TutorialCommand_ModifyMissionLaunch final : TutorialCommandBase {
  bool clearPrePopulatedHeroes = false, hideCombatArrows = false;
  std::string focusHeroID;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_ModifySummon final : TutorialCommandBase {
  std::string heroID;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_ModifyCharacterChooser final : TutorialCommandBase {
  std::string focusHeroID;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_ModifyWorldMap final : TutorialCommandBase {
  TutorialFlag hideStoryRegionDialog, hideTemplesDialog;
  std::string disableMapUnlockNotifs, setShopKey, setShopCategory, setShopOfferWatch, setStoryRegionScrollIndex;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

/// Moves the camera of the map to an element. Ignores `focusOffScreenObject` if it is already near the centre.
struct TutorialCommand_ModifyCamera final : TutorialCommandBase {
  std::string focusObject, focusOffScreenObject;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

// --- dialogs; the script waits until a conversation is closed ---

struct TutorialCommand_PlayDialogSequence final : TutorialCommandBase {
  std::string sequenceID;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
  bool IsOver(TutorialInstance& run) const override;
};

/// Shows up to three rewards that exist only in the story.
struct TutorialCommand_ShowFakeRewards final : TutorialCommandBase {
  struct Item {
    std::string icon, name, title;
  };
  std::array<Item, 3> items;
  TutorialFlag waitForButton;  ///< the script waits only if this is set
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
  bool IsOver(TutorialInstance& run) const override;
};

struct TutorialCommand_ShowQuestInfo final : TutorialCommandBase {
  std::string questID, heroRescue;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

// --- server; the script waits until its requests succeed ---

struct TutorialCommand_StartTimedRewardGroup final : TutorialCommandBase {
  std::string groupID;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
};

struct TutorialCommand_SpawnRifts final : TutorialCommandBase {
  std::vector<std::string> regionIDs;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
};

/// Gives or takes heroes and equipment for the story.
struct TutorialCommand_RequestInventoryChange final : TutorialCommandBase {
  std::vector<std::string> sequenceID;  ///< numbers; ignored if `uniqueID` is given
  std::vector<std::string> uniqueID;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
};

struct TutorialCommand_TutorialQuestCheckpoint final : TutorialCommandBase {
  Outcome Execute(TutorialInstance& run) const override;
};

struct TutorialCommand_CompleteClientQuest final : TutorialCommandBase {
  std::string questKey;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_ReportTelemetry final : TutorialCommandBase {
  std::string event;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
};

}  // namespace corvane
