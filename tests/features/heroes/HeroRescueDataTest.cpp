/*
 * Feeds the rescue table a small CSV and checks how the columns of a row become parts and which
 * rows count as active. The table is read through the current game data, which must therefore be
 * set first.
 */
#include "features/heroes/HeroRescueData.h"

#include <gtest/gtest.h>

#include "gamedata/FromGameData.h"
#include "support/SmallGameData.h"

namespace corvane {
namespace {

TEST(HeroRescueDataTest, PartsEndAtTheFirstGapAndEmptyRescuesAreInactive) {
  GameData::SetCurrent(SmallGameData(
      {{"herorescue_data",
        "herorescue_id,header,hero1_name,hero1_quest,hero2_name,hero2_quest,hero3_name,hero3_quest,hero4_name,hero4_"
        "quest\n"
        "crew,crew_header,pim,find_pim,ann,find_ann,,,bob,find_bob\nnobody,nobody_header,,,ann,find_ann,,,,"}}));
  const auto& rescues = *FromGameData<HeroRescueDataManager>();
  const HeroRescueData& crew = rescues.data("crew");
  // The third slot of crew is blank, so reading stops after pim and ann, and bob in the fourth
  // slot is dropped. In nobody the first slot is already blank, which leaves it without parts and
  // inactive.
  ASSERT_EQ(crew.parts.size(), 2u);
  EXPECT_EQ(crew.parts[1].header, "hero_rescue_crew_ann_header");
  EXPECT_EQ(rescues.ActiveHeroRescues(), std::vector{&crew});
  EXPECT_TRUE(rescues.ActiveHeroRescuesHasQuestKey("find_ann"));
  EXPECT_FALSE(rescues.ActiveHeroRescuesHasQuestKey("find_bob"));
  EXPECT_THROW(rescues.data("others"), KeyError);
  GameData::SetCurrent(nullptr);
}

}  // namespace
}  // namespace corvane
