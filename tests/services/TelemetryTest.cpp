/*
 * Checks how telemetry events get their stream and their properties. The fixture loads the game
 * data first, because the rows and columns of its telemetry table decide what
 * PopulateEventPropertiesForEventName returns. The tests call the static functions directly and
 * compare the completed JSON with what the caller passed in.
 */
#include "services/TelemetryManager.h"

#include <gtest/gtest.h>

#include "foundation/LocalizationService.h"
#include "gamedata/GameDataManager.h"
#include "services/TelemetryFields.h"

namespace corvane {
namespace {

class TelemetryTest : public testing::Test {
 protected:
  TelemetryTest() {
    Services::Set(std::make_shared<LocalizationService>());
    GameDataManager::LoadAllResourcesData();
    Services::Set(std::make_shared<TelemetryManager>(""));
  }
  // Runs before the driver member is destroyed, so the services are deleted while the driver still
  // exists.
  ~TelemetryTest() override { Services::DeleteAll(); }

  engine::Driver driver{{.offScreen = true}};
};

// An event without a row yields no value, which becomes an empty object here. Tests can therefore
// tell it by a size of 0.
JsonObject Complete(std::string_view event, const JsonObject& properties = {}) {
  return TelemetryManager::PopulateEventPropertiesForEventName(event, properties).value_or(JsonObject());
}

TEST_F(TelemetryTest, EachEventGoesToItsStream) {
  EXPECT_EQ(TelemetryManager::GetStreamForEvent("install"), "corvane-telemetry");
  EXPECT_EQ(TelemetryManager::GetStreamForEvent("loginprogress"), "corvane-funnel");
  EXPECT_EQ(TelemetryManager::GetStreamForEvent("missionperformance"), "corvane-prod-missionperformance");
}

TEST_F(TelemetryTest, TheTableDefinesThePropertiesOfAnEvent) {
  // The caller's "id" must lose against a newly made one, while "install_step" is taken over as
  // given.
  const JsonObject given{{"install_step", "initial_install"}, {"id", "mine"}};
  const JsonObject first = Complete("install", given), second = Complete("install", given);
  EXPECT_EQ(first.begin()->first, "install_step");
  EXPECT_EQ(first.Get<std::string>("event_type"), "install");
  EXPECT_EQ(first.Get<std::string>("account_id"), "n/a") << "unknown values are marked";
  EXPECT_FALSE(first.Has("account_level")) << "not in the table";
  // The ordinal counts from event to event, so only the difference between two events is fixed,
  // not the number itself.
  EXPECT_EQ(second.Get<int>("ordinal"), first.Get<int>("ordinal") + 1);
  EXPECT_TRUE(QxGukey::IsGukey(first.Get<std::string>("id")));
  EXPECT_NE(first.Get<std::string>("id"), second.Get<std::string>("id"));
  EXPECT_EQ(given.Get<std::string>("id"), "mine");

  EXPECT_EQ(Complete("missionperformance").Get<int>("account_level"), TelemetryFields::INT_NOT_AVAILABLE);
  EXPECT_GT(Complete("missionperformance").Get<int>("memory_used"), 0);
}

TEST_F(TelemetryTest, UnknownAttributionIsLeftOut) {
  const JsonObject event =
      Complete("installattribution", {{"install_attribution_network", "n/a"}, {"install_campaign", "spring"}});
  EXPECT_FALSE(event.Has("install_attribution_network"));
  EXPECT_EQ(event.Get<std::string>("install_campaign"), "spring");
}

TEST_F(TelemetryTest, EveryEventThatIsSentHasARow) {
  for (const char* event :
       {"install", "installattribution", "loginprogress", "loginfailure", "loginperformance", "missionperformance",
        "memorywarning", "launchedfromnotif", "tutorialreport", "showtimeddialog", "debugwin"})
    EXPECT_GT(Complete(event).Size(), 3u) << event;
  EXPECT_EQ(Complete("paywall").Size(), 0u);
}

TEST_F(TelemetryTest, EveryColumnIsKnownOrGivenByACaller) {
  const auto& columns = GameDataManager::telemetryFieldNames().Columns();
  // The two sides must differ: a column that starts with "install_" must give null, and each other
  // one must give a value. The column at index 0 is not looked at.
  for (std::size_t i = 1; i < columns.size(); ++i)
    EXPECT_NE(TelemetryFields::GetFieldValueForFieldName(columns[i]).IsNull(), !columns[i].starts_with("install_"))
        << columns[i];
}

}  // namespace
}  // namespace corvane
