#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/QxGukey.h"

namespace corvane {

class Character;
struct HeroData;
enum class QxEquipment_SlotType : std::uint8_t;

/// The dialog "CharacterSummaryDialog", which tells all about a hero, adds this to its bases.
class IHeroSummary {
 public:
  virtual ~IHeroSummary() = default;
  virtual void SetCharacter(std::shared_ptr<Character> hero) = 0;
  /// The hero belongs to somebody who may have changed it meanwhile.
  virtual void RequestCharacterUpdate(const QxGukey& /*ownerID*/, const QxGukey& /*heroID*/) {}
};

/// The dialog "CharacterSummaryDialogCombat", which shows the heroes of both sides of a battle.
class IHeroesOfBattle {
 public:
  virtual ~IHeroesOfBattle() = default;
  using Heroes = std::vector<std::shared_ptr<Character>>;
  virtual void Setup(const Heroes& enemyTeam, const Heroes& yourTeam) = 0;
};

/// The dialog "HeroCollectionHeroInfo", which shows a kind of hero at its best.
class IHeroCollectionInfo {
 public:
  virtual ~IHeroCollectionInfo() = default;
  virtual void SetCharacterFromTemplate(const HeroData& kind, bool showAscended, bool showMax) = 0;
};

/// The screen "Equipment", where heroes are dressed, adds this to its bases.
class IEquipmentScreen {
 public:
  virtual ~IEquipmentScreen() = default;
  /// Without a hero it begins with the first one; the slot `none` chooses none.
  virtual void InitializeEquipmentScreen(std::shared_ptr<Character> hero, QxEquipment_SlotType slot) = 0;
  /// "ID" or "ID|artifacts": the hero, and the tab to begin with.
  virtual void InitializeEquipmentScreenWithStringData(const std::string& extraData, QxEquipment_SlotType slot) = 0;
};

// Without a hero nothing happens.

/// As it is now: the server is asked about heroes of others.
void PresentCharacterSummaryDialogForCharacter(std::shared_ptr<Character> hero);
/// As it stands in a battle.
void PresentCombatStatsForCharacter(std::shared_ptr<Character> hero);
void PresentHeroCollectionDialogForCharacter(std::shared_ptr<Character> hero);

}  // namespace corvane
