/*
 * Binds the members of a mission definition to their names, two for each member. The mission
 * describes its own values and lists, and the nested types describe their entries in the same way.
 */
#include "battle/flow/MissionXML.h"

namespace corvane {

void MissionXML::FactorWeight::Describe(Fields& f) {
  f({"type", "Factor"}, Factor);
  f({"weight", "Weight"}, Weight);
}

void MissionXML::EnemyWeight::Describe(Fields& f) {
  f({"base_character", "BaseCharacter"}, BaseCharacter);
  f({"weight", "Weight"}, Weight);
  f({"tag", "Tag"}, Tag);
  f({"ascended", "Ascended"}, Ascended);
}

void MissionXML::EnemyPool::Describe(Fields& f) {
  f({"tag", "Tag"}, Tag);
  f({"stars", "Stars"}, Stars);
  f({"level", "Level"}, Level);
  f({"rank", "Rank"}, Rank);
  f.List({"factors", "Factors"}, Factors, "factor");
  f.List({"enemies", "Enemies"}, Enemies, "enemy");
}

void MissionXML::Describe(Fields& f) {
  f({"<team_size>", "TeamSize"}, TeamSize);
  f({"<ally_size>", "AllySize"}, AllySize);
  // Filters can be of different kinds, so this list takes a table of kinds where the others take
  // one element name.
  f.List({"launch_filters", "Filters"}, Filters, missionLaunchFilterKinds);
  f({"enemy_pool", "Pool"}, Pool);
  f.List({"stages", "Stages"}, Stages, "stage");
}

}  // namespace corvane
