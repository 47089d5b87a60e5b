/*
 * Reads mission, ability and character definitions from short XML or JSON texts and compares the
 * resulting fields. The texts leave out many attributes, so the expected values cover defaults as
 * well as stored values. A captured log tells whether reading the mission raised a message.
 */
#include <gtest/gtest.h>

#include "battle/flow/MissionXML.h"
#include "battle/units/CharacterXML.h"
#include "support/DefinitionForms.h"
#include "support/LogLines.h"

namespace {

using namespace corvane;

TEST(Definitions, SurviveBothStoredForms) {
  for (const Form form : {Form::Xml, Form::Json}) {
    ExpectKept<CharacterXML>(form);
    ExpectKept<MissionXML>(form);
    ExpectKept<AnimDataBlock>(form);
  }
}

TEST(Definitions, MissionsAreReadFromXml) {
  const LogLines log;
  const auto mission = FromXml<MissionXML>(R"(<mission>
  <ally_size>2</ally_size>
  <enemy_pool tag="hard"><factors><factor type="dark" weight="3"/></factors></enemy_pool>
  <stages>
    <stage heal_party="0"><arena>forest</arena><enemies/></stage>
    <stage clear_effects="0">
      <enemies>
        <enemy character="knight" factor="water" boss="true" ability_exclusions="a, b,,c">
          <stat_mods><stat_mod mod_key="hp" mod_value="1.5"/></stat_mods>
        </enemy>
        <enemy pool="true"/>
      </enemies>
      <towers><enemy character="ballista" level="7"/></towers>
    </stage>
  </stages>
</mission>)",
                                           "mission");
  // The text has no team size, so 5 is the default.
  EXPECT_EQ(mission.TeamSize, 5);
  EXPECT_EQ(mission.AllySize, 2);
  EXPECT_EQ(mission.Pool.Factors->at(0).Factor, ElementType::Dark);
  ASSERT_EQ(mission.Stages.size(), 2u);
  EXPECT_EQ(mission.Stages[0].Arena, "forest");
  // The first stage sets only heal_party and the second only clear_effects, so this line and the
  // next each read the default of the attribute that their stage leaves out.
  EXPECT_EQ(mission.Stages[0].clearEffects, 1);
  EXPECT_EQ(mission.Stages[1].healPercent, 0.2f);
  ASSERT_EQ(mission.Stages[1].Enemies.size(), 2u);
  const StageXML::EnemyEntry& boss = mission.Stages[1].Enemies[0];
  EXPECT_EQ(boss.Factor, ElementType::Water);
  // The list is split at commas alone: the space before b is kept and the empty item between the
  // two commas is dropped.
  EXPECT_EQ(boss.AbilityExlusions, (std::vector<std::string>{"a", " b", "c"}));
  EXPECT_EQ(boss.EnemyEntryStatMods.at(0).ModValue, 1.5f);
  EXPECT_TRUE(mission.Stages[1].Enemies[1].Pool);
  EXPECT_EQ(mission.Stages[1].Towers.at(0).Level, 7);
  EXPECT_EQ(log.Text(), "");
}

/// Some absent fields mean one thing in XML and another in JSON.
TEST(Definitions, XmlAndJsonHaveDifferentDefaults) {
  const auto xml = FromXml<AbilityXML>("<ability><fx_events><vfx/></fx_events></ability>", "ability");
  const auto json = FromJson<AbilityXML>(R"({"FXEventBinders": [{"binder_type": 4}]})", "ability");
  EXPECT_EQ(xml.Face, AbilityXML::Facing::Target);
  EXPECT_EQ(json.Face, AbilityXML::Facing::TargetTeam);
  // The same absent duration is 0 when read from XML but 3 from JSON, so converting a definition
  // must write such fields out.
  EXPECT_EQ(xml.FXEvents.at(0)->duration, 0);
  EXPECT_EQ(json.FXEvents.at(0)->duration, 3);
  EXPECT_FALSE(xml.PassiveEffects);
  const auto ai = FromJson<CharacterAIXML>(R"({"triggerBinders": [{"binder_type": 0}]})", "ai");
  EXPECT_EQ(ai.triggers.at(0)->maxTriggerCount, 0);
}

}  // namespace
