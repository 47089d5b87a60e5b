#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/QxGukey.h"

namespace corvane {

class Character;
struct HeroData;
enum class QxEquipment_SlotType : std::uint8_t;

/// Interface of the dialog "CharacterSummaryDialog" with all details of a hero.
class IHeroSummary {
 public:
  virtual ~IHeroSummary() = default;
  virtual void SetCharacter(std::shared_ptr<Character> hero) = 0;
  /// Loads the current state of another player's hero.
  virtual void RequestCharacterUpdate(const QxGukey& /*ownerID*/, const QxGukey& /*heroID*/) {}
};

/// Interface of the dialog "CharacterSummaryDialogCombat" with the heroes of a battle.
class IHeroesOfBattle {
 public:
  virtual ~IHeroesOfBattle() = default;
  using Heroes = std::vector<std::shared_ptr<Character>>;
  virtual void Setup(const Heroes& enemyTeam, const Heroes& yourTeam) = 0;
};

/// Interface of the dialog "HeroCollectionHeroInfo" with the maximum values of a hero.
class IHeroCollectionInfo {
 public:
  virtual ~IHeroCollectionInfo() = default;
  virtual void SetCharacterFromTemplate(const HeroData& kind, bool showAscended, bool showMax) = 0;
};

/// Interface of the screen "Equipment".
class IEquipmentScreen {
 public:
  virtual ~IEquipmentScreen() = default;
  /// Null selects the first hero. The slot `none` selects no slot.
  virtual void InitializeEquipmentScreen(std::shared_ptr<Character> hero, QxEquipment_SlotType slot) = 0;
  /// Takes "ID" or "ID|artifacts", with the hero and the initial tab.
  virtual void InitializeEquipmentScreenWithStringData(const std::string& extraData, QxEquipment_SlotType slot) = 0;
};

// These do nothing if the hero is null.

/// Loads the current state if the hero has an owner.
void PresentCharacterSummaryDialogForCharacter(std::shared_ptr<Character> hero);
/// Shows the hero's values in the current battle.
void PresentCombatStatsForCharacter(std::shared_ptr<Character> hero);
void PresentHeroCollectionDialogForCharacter(std::shared_ptr<Character> hero);

}  // namespace corvane
