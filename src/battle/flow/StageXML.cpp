/*
 * Binds the members of a stage definition and its nested entries to their names, two for each
 * member. The values end up in a StageXML, from which MissionStage creates the units and settings
 * of a battle.
 */
#include "battle/flow/StageXML.h"

#include "battle/abilities/AbilityPassiveEffect.h"

namespace corvane {

void StageXML::EnemyEntryStatMod::Describe(Fields& f) {
  f({"mod_key", "ModKey"}, ModKey);
  f({"mod_value", "ModValue"}, ModValue);
}

void StageXML::EnemyEntry::Describe(Fields& f) {
  // Decides how MissionStage gets the enemy: if true, the mission's pool supplies it, otherwise it
  // is created from this entry and the node level.
  f({"pool", "Pool"}, Pool);
  f({"character", "Character"}, Character);
  f({"battleship", "Battleship"}, Battleship);
  f({"ainame", "AIName"}, AIName);
  f({"tag", "Tag"}, Tag);
  f({"ascended", "Ascended"}, Ascended);
  f({"stars", "Stars"}, Stars);
  f({"level", "Level"}, Level);
  f({"rank", "Rank"}, Rank);
  f({"factor", "Factor"}, Factor);
  f({"boss", "Boss"}, Boss);
  f({"scale", "Scale"}, Scale);
  f({"approach_mod", "ApproachMod"}, ApproachMod);
  f({"ownergukey", "OwnerGukey"}, OwnerGukey);
  f({"herogukey", "HeroGukey"}, HeroGukey);
  f.List({"stat_mods", "EnemyEntryStatMods"}, EnemyEntryStatMods, "stat_mod");
  f({"ability_exclusions", "AbilityExlusions"}, AbilityExlusions);
  f({"external_xmls", "ExternalXMLStrings"}, ExternalXMLStrings);
  f("<ArtifactEquippedOnBackingCharacter>", ArtifactEquippedOnBackingCharacter);
}

void StageXML::TowerEntry::Describe(Fields& f) {
  f({"character", "Character"}, Character);
  f({"stars", "Stars"}, Stars);
  f({"level", "Level"}, Level);
  f({"rank", "Rank"}, Rank);
  f({"factor", "Factor"}, Factor);
  f({"ascended", "Ascended"}, Ascended);
  f({"ainame", "AIName"}, AIName);
}

void StageXML::Describe(Fields& f) {
  f({"clear_effects", "clearEffects"}, clearEffects);
  // Despite its name this is a fraction, so 0.2 restores 20 percent of maximum health, not 0.2
  // percent.
  f({"heal_party", "healPercent"}, healPercent);
  f({"<arena>", "Arena"}, Arena);
  f({"<disable_action_cams>", "DisableActionCameras"}, DisableActionCameras);
  f.List({"passive_effects", "PassiveEffects"}, PassiveEffects, passiveEffectKinds);
  f.List({"enemies", "Enemies"}, Enemies, "enemy");
  // Towers and airships share the element name "enemy" with real enemies. Only the enclosing list
  // tells them apart, and their entries accept just the fields of TowerEntry.
  f.List({"towers", "Towers"}, Towers, "enemy");
  f.List({"airships", "Airships"}, Airships, "enemy");
}

}  // namespace corvane
