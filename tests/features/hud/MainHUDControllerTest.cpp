/*
 * Builds a small HUD from a JSON template and checks its icons, their order and its banner. Tests
 * first add rows to the shared HudRows list, then call Show, which creates the controller that
 * turns rows into icons. Story progress, event times and the player's perks decide what is
 * visible. The HUD updates on a progress message and also by itself while the driver runs. Rows,
 * game data and services are global, so the fixture clears them again at the end.
 */
#include "app/Features.h"
#include "features/hud/MainHUDController.h"

#include "engine/Templates.h"
#include "engine/templates/Template.h"
#include "engine/ui/Stage.h"
#include "engine/ui/Text.h"
#include "features/hud/EventButtonController.h"
#include "foundation/TimeTools.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "protocol/copy.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"
#include "support/TestPlayer.h"
#include "ui/StoryProgress.h"
#include "ui/Widgets.h"
#include "ui/Words.h"

namespace corvane {
namespace {

using engine::Templates;

// Supplies the fake story, the texts and the game data that the HUD reads, all of which must be in
// place before Show is called.
class MainHUDControllerTest : public engine::Stage {
 protected:
  struct Story : StoryProgress {
    bool HasStoryNodeUnlocked(std::string_view region, std::int32_t node) const override {
      // Only the region meadow has progress, with each node up to reached unlocked. Raising
      // reached alone changes nothing on screen until the HUD looks again.
      return region == "meadow" && node <= reached;
    }
    std::int32_t reached = 0;
  };

  MainHUDControllerTest() {
    SpeakWords({{"events_time_remaining", "{0} left"},
                {"events_starts_in", "in {0}"},
                {"perk_ingame_RankXPIncrease", "rank for {0}"},
                {"perk_ingame_MissionGoldIncrease", "gold for {0}"}});
    // The row condition shop_unlock is looked up as a story key plus a node index, here node 2 of
    // meadow, so it stays closed until reached is 2. For open_unlock no index is given, and it is
    // already open when reached is 0.
    GameData::SetCurrent(SmallGameData(
        {{"events", "eventID,eventDisplayID,displayPriority,activeTimespan\nlate,,1,late\nnow,,9,now\nsoon,,1,soon"},
         {"game_defs", R"({"shop_unlock_story_key": "meadow", "shop_unlock_node_index": 2,
                           "open_unlock_story_key": "meadow"})"}}));
    RegisterWidgets();
    RegisterFeatures();
    // Clearing after RegisterFeatures means that each test sees only the rows it adds itself,
    // whatever the registration has put in.
    HudRows::Clear();
  }
  ~MainHUDControllerTest() override {
    HudRows::Clear();
    GameData::SetCurrent(nullptr);
    Services::DeleteAll();
  }

  // Builds the HUD under the stage root and activates it. The child named fixed belongs to the
  // template, not to a row, and has to stay in front of the icons that the controller adds.
  MainHUDController& Show() {
    engine::SceneObject& object = Templates::Build(*engine::Template::Parse("Hud", R"({
      "components": {"MainHUDController": {}},
      "children": [
        {"name": "questIconHolder", "children": [{"name": "fixed"}]}, {"name": "eventButtonsParent"}, {"name": "chat"},
        {"name": "eventBanner", "children": [{"name": "eventBannerText", "components": {"Text": {"text": ""}}}]}]})"),
                                                   &root);
    object.SetActive(true);
    return *object.Get<MainHUDController>();
  }
  // Lists the active children in their order on screen, each name followed by a space. Inactive
  // ones are left out, so hidden icons do not appear in the expected text.
  std::string Column(const char* name) {
    std::string icons;
    for (const engine::SceneObject* icon : root.Find(name)->Children())
      if (icon->ActiveSelf()) icons += icon->Name() + ' ';
    return icons;
  }

  // This initializer runs before the constructor body, so the service is there from the start.
  // Services shares ownership of the story, and the reference is valid until DeleteAll in the
  // destructor.
  Story& story = static_cast<Story&>(Services::Set<StoryProgress>(std::make_shared<Story>()));
};

TEST_F(MainHUDControllerTest, ShowsIconsUnlockedByTheStory) {
  const TestPlayer player;
  std::vector<std::string> quests = {"a", "b"};
  // A row with keys gets one icon for each key, here two boxes. The lambda captures quests by
  // reference, so later assignments reach the HUD without a new row.
  HudRows::Add({.order = 2, .unlockedBy = "open_unlock", .icon = "PlainBox", .keys = [&] { return quests; }});
  HudRows::Add({.order = 1, .unlockedBy = "shop_unlock", .icon = "PlainImage"});
  // Neither of these two rows gets a visible icon: one opens a screen that does not exist, the
  // other is refused by its own isShown.
  HudRows::Add({.order = 0, .icon = "PlainText", .opens = "NoSuchScreen"});
  HudRows::Add({.order = 0, .icon = "PlainSlider", .isShown = [] { return false; }});
  Show();
  EXPECT_EQ(Column("questIconHolder"), "fixed PlainBox PlainBox ");
  EXPECT_FALSE(root.Find("chat")->ActiveSelf()) << "the chat opens after the first lessons";

  story.reached = 2;
  // The driver does not run before the check, so the message has to update the icons at once. The
  // image has the lower order and is placed before the boxes although it comes later.
  EventManager::Fire(UpdateStoryProgressMessage());
  EXPECT_EQ(Column("questIconHolder"), "fixed PlainImage PlainBox PlainBox ");

  // Icons remain the same objects as long as their keys exist.
  const engine::Ref<engine::SceneObject> first = root.Find("questIconHolder")->Children()[2];
  quests = {"c", "a"};
  // No message is fired here. The HUD has to notice the changed keys by itself within this time.
  driver.RunFor(2.1f);
  EXPECT_TRUE(first);
  EXPECT_EQ(Column("questIconHolder"), "fixed PlainImage PlainBox PlainBox ");
  quests = {};
  driver.RunFor(2.1f);
  EXPECT_FALSE(first);
  EXPECT_EQ(Column("questIconHolder"), "fixed PlainImage ");
}

TEST_F(MainHUDControllerTest, AFailedIconIsReportedOnceAndDoesNotAffectOthers) {
  const TestPlayer player;
  const LogLines log;
  HudRows::Add({.order = 0, .icon = "NoSuchTemplate"});
  HudRows::Add({.order = 1, .icon = "PlainBox"});
  Show();
  // Five seconds cover more than one refresh, so a report made on every attempt would appear
  // repeatedly in the log.
  driver.RunFor(5);
  EXPECT_EQ(Column("questIconHolder"), "fixed PlainBox ");
  const std::string text = log.Text();
  const auto report = text.find("Failed to create event button");
  ASSERT_NE(report, std::string::npos);
  EXPECT_EQ(text.find("Failed to create event button", report + 1), std::string::npos);
}

TEST_F(MainHUDControllerTest, EventsAreSortedByActivityPriorityAndTime) {
  const DateTime now = ClientTime::CurrentTime();
  // Defines a timespan by hours relative to now. The text format keeps minutes only, which does
  // not matter when the limits are whole hours away.
  const auto define = [&](const char* key, int from, int to) {
    const auto text = [&](int hours) {
      return Culture::Current().Format("{0:yyyyMMdd-HH-mm}", {now + TimeSpan::FromHours(hours)});
    };
    QxTimeSpanData span;
    span.key = key;
    span.startTime = text(from);
    span.endTime = text(to);
    SetTimeSpan(span);
  };
  define("now", -2, 5);
  define("soon", 3, 9);
  define("late", 20, 30);
  define("past", -9, -5);
  const TestPlayer player;
  const LogLines log;
  // The keys are given out of order on purpose. The running event comes first, then soon, which
  // starts in 3 hours, then late, which starts in 20. The key unknown has no row in the events
  // table and goes last.
  HudRows::Add({.column = HudRow::Column::Right, .icon = "EventButtonController", .keys = [] {
                  return std::vector<std::string>{"late", "unknown", "soon", "now"};
                }});
  Show();
  driver.RunFor(5);
  std::string order;
  for (const engine::SceneObject* icon : root.Find("eventButtonsParent")->Children())
    order += icon->Get<EventButtonController>()->GetRank().key + ' ';
  EXPECT_EQ(order, "now soon late unknown ");
  const std::string text = log.Text();
  // The first and the last occurrence are at the same position unless the message was logged more
  // than once.
  EXPECT_EQ(text.find("no event of that ID"), text.rfind("no event of that ID")) << text;
}

TEST_F(MainHUDControllerTest, TheBannerListsActiveBoosts) {
  LoginAccountData login;
  // Adds a perk with one modifier that lasts from fromHour to toHour, counted from now. The
  // reference perk may become invalid when the vector grows, so it is not used beyond a single
  // call.
  const auto add = [&](QxAccount_PerkType type, const char* source, int fromHour, int toHour) {
    const auto time = [](int hours) {
      return TimeTools::GetUnixTimeStampUTC(ClientTime::CurrentTime() + TimeSpan::FromHours(hours));
    };
    QxAccount_Perk& perk = login.perks.emplace_back();
    perk.perkType = type;
    perk.mods.push_back({});
    perk.mods.back().source = source;
    perk.mods.back().begins = time(fromHour);
    perk.mods.back().expires = time(toHour);
  };
  add(QxAccount_PerkType::MissionGoldIncrease, "voucher perk MissionGoldIncrease", -1, 3);
  add(QxAccount_PerkType::RankXPIncrease, "voucher perk RankXPIncrease", 1, 3);          // starts later
  add(QxAccount_PerkType::MissionXPIncrease, "voucher perk MissionXPIncrease", -3, -1);  // has ended
  const TestPlayer player(std::move(login));
  Show();
  EXPECT_TRUE(root.Find("eventBanner")->ActiveSelf());
  // The rest of the line is the remaining time, which depends on the clock, so only the beginning
  // is compared.
  EXPECT_TRUE(root.Find("eventBannerText")->Get<engine::Text>()->GetText().starts_with("gold for "));
  // One active boost makes one line. A line break would mean that the future or the expired perk
  // was listed too.
  EXPECT_EQ(root.Find("eventBannerText")->Get<engine::Text>()->GetText().find('\n'), std::string::npos);
}

}  // namespace
}  // namespace corvane
