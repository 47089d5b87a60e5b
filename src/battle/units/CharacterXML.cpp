/*
 * Ties the fields of a character definition to their names in the stored data. CharacterXML
 * describes its animation entries, which describe their events, which in turn describe their
 * effects. The strings are part of the data format, so renaming one requires the data to change
 * too.
 */
#include "battle/units/CharacterXML.h"

namespace corvane {

void AnimationEventFXList::Describe(Fields& f) {
  f({"name", "Name"}, Name);
  // The effects can be of several kinds, so a table of kinds stands where other lists name a
  // single element.
  f.List({"fx", "FXBinderList"}, FXList, fxKinds);
}

void AnimationEntry::Describe(Fields& f) {
  f({"name", "Name"}, Name);
  f.List({"events", "AnimationFX"}, AnimationFX, "event");
}

void CharacterXML::Describe(Fields& f) {
  f({"<billboardoffset>", "BillboardOffset"}, BillboardOffset);
  f({"<billboard_arrow>", "BillboardArrow"}, BillboardArrow);
  f({"<billboard_locator>", "BillboardLocator"}, BillboardLocator);
  f({"<attach_parent>", "AttachParent"}, AttachParent);
  f({"<attach_parent_locator>", "AttachParentLocator"}, AttachParentLocator);
  f({"<approach_rootpos>", "ApproachUsesRootPos"}, ApproachUsesRootPos);
  f({"vfx_scale", "VFXScale"}, VFXScale);
  f({"<recoil_anim>", "RecoilAnimName"}, RecoilAnimName);
  f({"<recoil_parent>", "RecoilParentName"}, RecoilParentName);
  f({"ai", "AI"}, AI);
  f.List({"abilities", "Abilities"}, Abilities, "ability");
  f.List({"persistent_vfx", "PersistentVFXBinders"}, PersistentVFX, persistentVFXKinds);
  f.List({"animation_fx", "AnimationEntries"}, AnimationEntries, "anim");
}

}  // namespace corvane
