/*
 * Checks the features that depend on time spans: festivals, timed modifiers, timed dialogs and
 * system messages. The fixture defines four spans around the current time, each test supplies
 * small tables that name them, and Clock::Skip moves time on until other rows apply. Most tables
 * mix a few valid rows with rows that must be left out for one reason each. Game data and services
 * are global, so the fixture clears them after every test.
 */
#include "features/festivals/FestivalManager.h"
#include "features/festivals/TimedDialogManager.h"
#include "features/festivals/TimedModifierManager.h"

#include "account/events.h"
#include "app/Features.h"
#include "engine/ui/Stage.h"
#include "features/notifications/SystemMessageManager.h"
#include "features/notifications/events.h"
#include "foundation/Clock.h"
#include "foundation/Culture.h"
#include "foundation/LocalizationService.h"
#include "gamedata/GameData.h"
#include "gamedata/Timespans.h"
#include "net/CommsManager.h"
#include "protocol/copy.h"
#include "protocol/systemmessage.h"
#include "support/SmallGameData.h"
#include "support/TestPlayer.h"
#include "ui/Widgets.h"
#include "ui/Words.h"

namespace corvane {
namespace {

using Names = std::vector<std::string>;

class FestivalsTest : public engine::Stage {
 protected:
  FestivalsTest() {
    SpeakWords({});
    RegisterWidgets();
    RegisterFeatures();
    // Comes before the spans, because Span counts its hours from the client's time.
    ClientTime::Set(Clock::UtcNow());
    Span("past", -9, -5);
    Span("now", -2, 5);
    Span("soon", 3, 9);
    Span("late", 20, 30);
  }
  ~FestivalsTest() override {
    GameData::SetCurrent(nullptr);
    Services::DeleteAll();
  }
  static void Span(const char* key, int from, int to) {
    // The format has no seconds, so a span starts up to a minute early. At 12:34:56 "soon" begins
    // at 15:34, and skipping exactly three hours is enough to be inside it.
    const auto text = [now = ClientTime::CurrentTime()](int hours) {
      return Culture::Current().Format("{0:yyyyMMdd-HH-mm}", {now + TimeSpan::FromHours(hours)});
    };
    QxTimeSpanData span;
    span.key = key;
    span.startTime = text(from);
    span.endTime = text(to);
    SetTimeSpan(span);
  }
};

TEST_F(FestivalsTest, AnnouncesTheNextFestivalOfEachCategory) {
  // "near" and "same" start together and before "far", and the first row wins; the category
  // ignores case. "secret" starts in 20 hours but may be announced only 12 hours ahead. "barred"
  // fails its account level condition.
  GameData::SetCurrent(SmallGameData({{"festival",
                                       "festivalName,timespan,currencies,category,sidedness,conditions,"
                                       "nextEventDisplayLimitTimespan\n"
                                       "over,past,gold,,,,\n"
                                       "lights,now,\"ice, rose\",lights,,,\n"
                                       "dance,now,,,left,,\n"
                                       "far,late,,Lights,,,\n"
                                       "near,soon,,lights,,,\n"
                                       "same,soon,,LIGHTS,,,\n"
                                       "secret,late,,other,,,12:00:00\n"
                                       "barred,now,,,,max_account_level 0,\n"}}));
  const TestPlayer player(FeatureManager::All());
  auto& festivals = player->Get<FestivalManager>();
  int told = 0;
  const Subscription heard = EventManager::Listen<EventsUpdatedEvent>([&](const auto&) { ++told; });
  festivals.ReloadFestivals();
  EXPECT_EQ(told, 1);
  EXPECT_EQ(festivals.currentFestivalKeys(), (Names{"lights", "dance"}));
  EXPECT_EQ(festivals.nextFestivalKeys(), Names{"near"});
  // True asks for the side used when sidedness is empty; "dance" is marked left and appears on the
  // other.
  EXPECT_EQ(festivals.ButtonsOn(true), (Names{"lights", "near"}));
  EXPECT_EQ(festivals.ButtonsOn(false), Names{"dance"});
  // "rose" belongs to the running "lights", while "gold" belongs only to a festival that has
  // ended.
  EXPECT_EQ(FestivalCurrenciesAmong(Names{"gold", "rose"}), Names{"rose"});

  EXPECT_FALSE(festivals.IsReloadDue());
  // "soon" has now begun and "now" has two hours left. Due only means that a reload is needed: the
  // lists change with ReloadFestivals.
  Clock::Skip(TimeSpan::FromHours(3));
  EXPECT_TRUE(festivals.IsReloadDue());
  festivals.ReloadFestivals();
  // One festival per category holds only for the next ones. Once running, "near" and "same" are
  // both listed beside "lights".
  EXPECT_EQ(festivals.currentFestivalKeys(), (Names{"lights", "dance", "near", "same"}));
}

TEST_F(FestivalsTest, ModifiersApplyDuringTheirTimespan) {
  // Row a holds four entries: an unknown type, one without a value, one with only a comma and a
  // good one. The first three must be skipped without losing the last.
  GameData::SetCurrent(SmallGameData({{"timed_modifiers",
                                       "rowID,timespan,modifiers\n"
                                       "a,now,\"nonsense:x;duel_opponents;duel_opponents:,;duel_opponents:mara,juno\"\n"
                                       "b,soon,duel_opponents:wren\n"
                                       "c,past,duel_opponents:nobody\n"}}));
  TimedModifierManager modifiers;
  const auto opponents = [&] {
    const auto duels = modifiers.GetCurrentModifier<DuelOponentsModifier>(TimedModifierType::DuelOpponents);
    // There is no modifier object when no row applies, so null has to be handled.
    return duels ? duels->Opponents : Names{};
  };
  EXPECT_EQ(opponents(), (Names{"mara", "juno"}));
  // After four hours both "now" (until 5) and "soon" (from 3) are running, and the row of the
  // later span is used.
  Clock::Skip(TimeSpan::FromHours(4));
  EXPECT_EQ(opponents(), Names{"wren"});
  // Ten hours in total, past the end of "soon" at 9.
  Clock::Skip(TimeSpan::FromHours(6));
  EXPECT_EQ(opponents(), Names{});
}

/// The dialogs have no event to show. Only their order matters here.
TEST_F(FestivalsTest, DialogsTakeTurnsWithPausesBetween) {
  // Only a, b and c can be shown. The others fail by type, level, condition, offer or time span.
  // An empty location fits everywhere, and b may return only after 600 seconds.
  GameData::SetCurrent(SmallGameData({{"game_defs", R"({"timed_dialog_interval_seconds": 60})"},
                                      {"timed_dialogs",
                                       "dialogID,dialogType,accountMinLevel,conditions,isOfferAvailable,"
                                       "repeatFrequency,location,activeTimespans,prereqMissions\n"
                                       "a,eventannounce,,,,0,,,\n"
                                       "b,eventannounce,,,,600,worldmap|outpost,now,\n"
                                       "c,eventannounce,,,,0,worldmap,,\n"
                                       "soldout,storepopup,,,,0,,,\n"
                                       "misspelt,quset,,,,0,,,\n"
                                       "high,eventannounce,99,,,,,,\n"
                                       "barred,eventannounce,,max_account_level 0,,,,,\n"
                                       "sold,eventannounce,,,no_such_offer,,,,\n"
                                       "later,eventannounce,,,,,,soon,\n"}}));
  const TestPlayer player(FeatureManager::All());
  player->LocalPlayerDidLogin();
  auto& dialogs = player->Get<TimedDialogManager>();
  QxTimedDialogs_StatusMessage status;
  // The server's list also names a dialog that is not in the table, which must not interrupt the
  // rotation.
  for (const char* id : {"unknown", "high", "a", "barred", "b", "soldout", "misspelt", "sold", "later", "c"})
    status.dialogIDs.emplace_back().dialogID = id;
  CommsManager::Instance().ReceiveForwardedServerMessage(status);

  const auto shown = [&](const char* location) { return dialogs.TriggerNextDialog(location); };
  const auto wait = [](int seconds) { Clock::Skip(TimeSpan::FromSeconds(seconds)); };
  EXPECT_EQ(shown("worldmap"), "a");
  EXPECT_EQ(shown("worldmap"), "") << "too soon";
  // One second more than the interval of 60 set in game_defs.
  wait(61);
  EXPECT_EQ(shown("worldmap"), "b");
  wait(61);
  // After b comes c, which is limited to the world map, so the search goes on past the end of the
  // list and finds a.
  EXPECT_EQ(shown("outpost"), "a") << "the next one does not belong to this location";
  wait(61);
  // Index 4 is b, counted in the list of ids above. The server now reports it as just shown.
  status.dialogIDs[4].numShown = 1;
  status.dialogIDs[4].lastShown = ClientTime::CurrentTime();
  CommsManager::Instance().ReceiveForwardedServerMessage(status);
  EXPECT_EQ(shown("worldmap"), "a") << "the rotation starts again";
  wait(61);
  EXPECT_EQ(shown("worldmap"), "c") << "b was shown too recently";
  // Together with the 61 seconds before, b was last shown 661 seconds ago, so it is allowed again
  // and follows a.
  wait(600);
  EXPECT_EQ(shown("worldmap"), "a");
  wait(61);
  EXPECT_EQ(shown("worldmap"), "b");
}

TEST_F(FestivalsTest, AnnouncementsUseThePlayersLanguageOrEnglish) {
  GameData::SetCurrent(SmallGameData());
  const TestPlayer player(FeatureManager::All());
  auto& messages = player->Get<SystemMessageManager>();
  int told = 0;
  const Subscription heard = EventManager::Listen<StickyMessageChangedMessage>([&](const auto&) { ++told; });
  // Each call passes a complete new set of texts and returns what the player would see.
  const auto announce = [&](std::vector<std::pair<const char*, const char*>> texts) {
    std::vector<QxTextProperty> all;
    for (const auto& [locale, text] : texts) {
      all.emplace_back().key = locale;
      all.back().value = text;
    }
    messages.UpdateSystemMessages(all);
    return messages.SystemMessageForCurrentLocale();
  };
  const std::string own = Services::Get<LocalizationService>().GetCurrentLocale();
  // The player's own language is chosen although French comes first, and the two characters "\\n"
  // become a real line break.
  EXPECT_EQ(announce({{"fr", "non"}, {own.c_str(), "one\\ntwo"}}), "one\ntwo");
  // An empty set removes the previous announcement instead of leaving it in place.
  EXPECT_EQ(announce({}), "");
  EXPECT_EQ(announce({{"en_us", "in English"}}), "in English");
  // One event for each of the three calls, including the one that removed the text.
  EXPECT_EQ(told, 3);
}

}  // namespace
}  // namespace corvane
