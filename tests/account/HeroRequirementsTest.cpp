/*
 * Checks which teams meet a text of hero requirements and how that text is listed for the player.
 * Team turns a short text into characters, and a table pairs it with requirements and the expected
 * answer. Two requirements for the same element need two heroes, so the check has to find an
 * assignment that serves them all.
 */
#include "account/HeroRequirements.h"

#include "Player.h"
#include "battle/units/Character.h"

namespace corvane {
namespace {

class HeroRequirementsTest : public PlayerTest {
 protected:
  /// A team such as "knight_fire 3, crab_dark". The numbers are ranks.
  static std::vector<std::shared_ptr<Character>> Team(std::string_view text) {
    // The leading null stands for an empty place, which the check has to skip.
    std::vector<std::shared_ptr<Character>> team = {nullptr};
    for (const std::string_view its : Split(text, ',')) {
      const auto words = Split(its, ' ');
      team.push_back(Character::FromHeroKey(words[0]));
      // Reads one digit, so ranks in these texts go from 0 to 9.
      if (words.size() > 1) team.back()->Rank = words[1][0] - '0';
    }
    return team;
  }
};

TEST_F(HeroRequirementsTest, DecideWhichTeamsMayEnter) {
  // Under settings:any:2 each pair of a hero and a requirement it meets counts: two fire heroes
  // give 2 for Fire, and one fire hero of rank 3 gives 2 for rank:3 and Fire.
  const struct {
    const char* requirements;
    const char* team;
    bool isMet;
  } cases[] = {
      {"", "", true},
      {" Fire : 3 , rank:2 ", "knight_fire 3", true},  // one hero can meet both
      {"Fire,Fire", "knight_fire", false},
      {"Fire,Fire", "knight_fire,crab_fire", true},
      {"rank:5,rank:2", "knight_fire 2,crab_fire 5", true},
      {"rank:5,rank:2", "knight_fire 5,crab_fire 2", true},
      {"rank:5,rank:2", "knight_fire 4,crab_fire 4", false},
      {"Fire:5,Fire:1", "knight_fire 5,crab_fire 1", true},  // the stronger hero must not take the easier place
      {"settings:any:2,Fire", "knight_fire,crab_fire", true},
      {"settings:any:3,Fire", "knight_fire,crab_fire", false},
      {"settings:any:2,rank:3,Fire", "knight_fire 3", true},
      {"settings:any:x,Fire", "", true},
      {"settings:any,Fire,Water,settings:all", "knight_fire", false},
      {"knight_fire:2", "knight_fire", false},
      {"knight_fire:2", "knight_fire_a 2", true},
      {"crab_dark,crab_fire,crab_light,crab_nature,crab_water", "crab_dark", true},  // any hero of the archetype
      {"crab_dark,crab_fire,crab_light,crab_nature", "crab_dark", false},
      {"nobody,Fire", "knight_fire", true},
  };
  for (const auto& its : cases)
    EXPECT_EQ(HeroRequirements(its.requirements).HasMetRequirements(Team(its.team), BusyContext::None), its.isMet)
        << its.requirements << " | " << its.team;
  // The name nobody was logged and dropped, so Fire alone decided that case.
  EXPECT_TRUE(log.Contain("unknown hero requirement"));
  EXPECT_FALSE(HeroRequirements("fire").HasRequirements());  // neither element nor hero
}

TEST_F(HeroRequirementsTest, ListWhatIsRequired) {
  const HeroRequirements all("Fire,Fire,Water,rank:3,knight_fire");
  EXPECT_EQ(all.BuildHeroRegionCellRequirementsList(),
            "event_requires2xelement_fire, element_water, mission_launch_missing_required_rank_short, "
            "hero_displayname_knight_fire");
  EXPECT_EQ(all.BuildHeroPanelString(true),
            "<color=#FF3854FF>mission_launch_missing_required_elements\nmission_launch_missing_required_element\n"
            "mission_launch_missing_required_rank\nmission_launch_missing_required_hero\n</color>");
  // All five crab heroes shrink to one class line, and the element is listed before it.
  EXPECT_EQ(HeroRequirements("settings:any,crab_dark,crab_fire,crab_light,crab_nature,crab_water,Dark")
                .BuildHeroPanelString(false),
            "event_requires_some\nelement_dark\nhero_classname_crab\n");
}

}  // namespace
}  // namespace corvane
