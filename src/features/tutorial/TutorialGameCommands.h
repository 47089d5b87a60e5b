#pragma once

#include "features/tutorial/TutorialHighlights.h"

// The commands that act on the game around the script.

namespace corvane {

class CharacterBillboard;

// --- the battle on the screen: without one they do nothing ---

/// A unit by its place.
struct TutorialUnit {
  EntityTeamType team = EntityTeamType::Player;
  std::string spawner = "1";
  /// What hangs over it; null when nobody stands there. Throws FormatError when the place is no number.
  CharacterBillboard* Marker() const;
};

struct TutorialCommand_PlayAnimation final : TutorialCommandBase {
  TutorialUnit entity;
  std::string animation;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

/// The target is on the other side.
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
  std::string missionID;  ///< the only one that is changed; autoplay is reset in any
  TutorialFlag disableRewards, disableVictoryScreen, resetAutoplay, resetAutoplaySpeed;
  std::string setHeroArrowVisibility;  ///< "1" or "0"
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_ModifyCharacter final : TutorialCommandBase {
  std::string heroID;
  std::string abilityCameraPct;  ///< "knight_slash:100"
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_SetMissionVisualizerFlag final : TutorialCommandBase {
  std::vector<std::string> id;
  std::string value;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_LaunchNodeMission final : TutorialCommandBase {
  std::string regionKey, nodeKey;
  std::vector<std::string> requiredHeroes;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

struct TutorialCommand_ExitMission final : TutorialCommandBase {
  Outcome Execute(TutorialInstance&) const override;
};

// --- screens ---

struct TutorialCommand_HideUIElement : TutorialCommandBase {
  std::vector<std::string> id;  ///< names of parts, or how they begin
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

/// Flies over the map to what the script speaks of next.
struct TutorialCommand_ModifyCamera final : TutorialCommandBase {
  std::string focusObject, focusOffScreenObject;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

// --- dialogs: they hold the script until they have closed ---

struct TutorialCommand_PlayDialogSequence final : TutorialCommandBase {
  std::string sequenceID;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
  bool IsOver(TutorialInstance& run) const override;
};

/// Up to three things of which the story says that the player has got them.
struct TutorialCommand_ShowFakeRewards final : TutorialCommandBase {
  struct Item {
    std::string icon, name, title;
  };
  std::array<Item, 3> items;
  TutorialFlag waitForButton;  ///< only then the script waits
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance& run) const override;
  bool IsOver(TutorialInstance& run) const override;
};

struct TutorialCommand_ShowQuestInfo final : TutorialCommandBase {
  std::string questID, heroRescue;
  void Describe(Fields& f) override;
  Outcome Execute(TutorialInstance&) const override;
};

// --- the server: they hold the script until it has agreed ---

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

/// The story gives heroes and equipment, or takes them.
struct TutorialCommand_RequestInventoryChange final : TutorialCommandBase {
  std::vector<std::string> sequenceID;  ///< numbers, of no account beside `uniqueID`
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
