/*
 * Plain data types for a character definition, nested from CharacterXML through its animations to
 * the effects of each event. The member initializers are the values a new definition holds before
 * Describe fills it.
 */
#pragma once

#include "battle/abilities/AbilityXML.h"
#include "battle/units/CharacterAIXML.h"

namespace corvane {

/// The effects and sounds of an animation event.
struct AnimationEventFXList {
  std::string Name;
  Rules<FXBaseDataBlock> FXList;
  void Describe(Fields& f);
};

struct AnimationEntry {
  std::string Name;
  std::vector<AnimationEventFXList> AnimationFX;
  void Describe(Fields& f);
};

/// The definition of a model: its look, animations and abilities.
struct CharacterXML {
  static constexpr const char* XmlRoot = "character";
  static constexpr bool StoredAsJson = true;

  float BillboardOffset = 0;
  bool BillboardArrow = true;
  Locator BillboardLocator = Locator::none;
  std::string AttachParent;
  Locator AttachParentLocator = Locator::locator_pelvis;
  bool ApproachUsesRootPos = false;
  engine::Vec3 VFXScale{1, 1, 1};
  // Unlike the parent name below, this one starts with a usable name instead of an empty string.
  std::string RecoilAnimName = "recoil";
  std::string RecoilParentName;
  // Empty unless set, so test it before use.
  std::optional<CharacterAIXML> AI;
  std::vector<AbilityXML> Abilities;
  Rules<FXBaseDataBlock> PersistentVFX;
  std::vector<AnimationEntry> AnimationEntries;
  void Describe(Fields& f);
};

}  // namespace corvane
