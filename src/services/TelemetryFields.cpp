/*
 * Supplies the values that the client can fill into an event by itself. A constant table pairs
 * each field name with a function, and the lookup at the end runs just the function that matches,
 * so a value is read at that moment and not cached. The functions draw on the player, the device,
 * the screens, the login facts and the telemetry manager. Since events can occur before a player
 * or the screens exist, those readers check first and fall back to the "not available" constants.
 */
#include "services/TelemetryFields.h"

#include <algorithm>
#include <cstdio>

#include "account/ClientAccountData.h"
#include "engine/device/Device.h"
#include "engine/device/MemoryUsage.h"
#include "features/worldmap/regions/WorldMap.h"
#include "foundation/Clock.h"
#include "foundation/Numbers.h"
#include "net/ClientTime.h"
#include "services/TelemetryManager.h"
#include "session/GameLaunchData.h"
#include "ui/screens/ScreenDialogController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

constexpr auto noText = TelemetryFields::STR_NOT_AVAILABLE;
constexpr auto noNumber = TelemetryFields::INT_NOT_AVAILABLE;

const engine::Device& Device() { return engine::Device::Current(); }

/// Returns the server's time, or the device's if nobody is logged in.
DateTime TimeOfEvent() { return Session::Current().LoggedIn() ? ClientTime::CurrentTime() : Clock::UtcNow(); }

// The remainder of the ticks is the part of the second that has passed, and dividing it by the
// ticks of a millisecond gives 0 to 999. If a second had 10,000,000 ticks, a remainder of
// 1,234,567 would give 123.
JsonValue TimeStamp() {
  const DateTime now = TimeOfEvent();
  char text[32];
  std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d:%02d.%03d", now.Year(), now.Month(), now.Day(), now.Hour(),
                now.Minute(), now.Second(),
                static_cast<int>(now.ticks % TimeSpan::TicksPerSecond / (TimeSpan::TicksPerSecond / 1000)));
  return text;
}

// Relies on the fixed layout of TimeStamp: the first 10 characters of "2024-05-06 07:08:09.010"
// are "2024-05-06". A change of that format must keep the date in front.
JsonValue Today() { return TimeStamp().AsString()->substr(0, 10); }

// Before the player is loaded, the launch data can already name the account, so it is the second
// choice.
JsonValue AccountId() {
  if (Session::Current().HasLocalPlayer()) return LocalPlayer().KesplayerGukey().ToString();
  const GameLaunchData* launch = TelemetryFields::login().launch;
  return launch && !launch->KesplayerGukey.empty() ? launch->KesplayerGukey : JsonValue(noText);
}

// Read is a template argument and not a captured variable, so each use is a plain function that
// fits Field::value.
template <auto Read>
JsonValue OfPlayer() {
  return Session::Current().HasLocalPlayer() ? JsonValue(Read(LocalPlayer())) : JsonValue(noNumber);
}

template <std::int32_t Stars>
std::int32_t Heroes(const ClientAccountData& player) {
  return player.GetHeroesWithNaturalStars(Stars);
}

// The member pointer selects which count to return. A player without a WorldMap yields noNumber,
// so that it can't be confused with a real count of 0.
template <std::int32_t WorldMap::RiftCounts::*Count>
std::int32_t Rifts(const ClientAccountData& player) {
  const auto* map = player.Find<WorldMap>();
  return map ? map->CountRifts().*Count : noNumber;
}

template <float engine::MemoryUsageStatistics::*Amount>
JsonValue Memory() {
  const auto usage = engine::GetSystemMemoryUsage();
  return usage ? RoundToInt32((*usage).*Amount) : noNumber;
}

/// Returns the key of the top screen or dialog.
template <auto Top>
JsonValue ScreenKey() {
  // This check must stay ahead of Director(), because events can be tracked before there are any
  // screens.
  if (!ScreenDirector::ScreenDirectorIsInitialized()) return noText;
  // The parentheses are needed: a call binds tighter than .*, so without them Top itself would be
  // called.
  const ScreenController* screen = (ScreenDirector::Director().*Top)();
  return screen ? JsonValue(screen->ScreenKey()) : noText;
}

// A plain function pointer keeps the table a compile-time constant, so entries can't be lambdas
// with captures.
struct Field {
  std::string_view name;
  JsonValue (*value)();
};

// Names must be unique, as the search stops at the first match. Reading "ordinal" has a side
// effect: each lookup advances the manager's counter, so the first gives 1 and the next 2. Don't
// look it up just to inspect it.
constexpr Field fields[] = {
    {"ts", TimeStamp},
    {"utc_date", Today},
    {"build_number", [] { return JsonValue(Device().buildNumber); }},
    {"build_id", [] { return JsonValue(Device().packageId); }},
    {"account_id", AccountId},
    {"account_name",
     [] { return Session::Current().HasLocalPlayer() ? JsonValue(LocalPlayer().AccountName()) : noText; }},
    {"account_level", OfPlayer<[](const ClientAccountData& player) { return player.AccountLevel(); }>},
    {"session_id", [] { return JsonValue(TelemetryManager::Instance().SessionID().ToString()); }},
    {"nat3_count", OfPlayer<Heroes<3>>},
    {"nat4_count", OfPlayer<Heroes<4>>},
    {"nat5_count", OfPlayer<Heroes<5>>},
    {"rifts_ready", OfPlayer<Rifts<&WorldMap::RiftCounts::ready>>},
    {"rifts_exploring", OfPlayer<Rifts<&WorldMap::RiftCounts::exploring>>},
    {"rifts_unexplored", OfPlayer<Rifts<&WorldMap::RiftCounts::unexplored>>},
    {"rifts_active", OfPlayer<Rifts<&WorldMap::RiftCounts::active>>},
    {"session_duration", [] { return JsonValue(noNumber); }},  // not measured
    {"screen_id", ScreenKey<&ScreenDirector::CurrentScreen>},
    {"dialog_id", ScreenKey<&ScreenDirector::CurrentDialog>},
    {"memory_used", Memory<&engine::MemoryUsageStatistics::usedMegs>},
    {"os", [] { return JsonValue(Device().channel); }},
    {"memory_available", Memory<&engine::MemoryUsageStatistics::availableMegs>},
    {"session_time", [] { return JsonValue(TruncateToInt32(Clock::Seconds())); }},
    {"device_type", [] { return JsonValue(Device().model); }},
    {"device_class", [] { return JsonValue(Device().model); }},
    {"ordinal", [] { return JsonValue(TelemetryManager::Instance().NextOrdinal()); }},
    {"login_attempt", [] { return JsonValue(TelemetryFields::login().attempts); }},
    {"first_ever_app_open", [] { return JsonValue(TelemetryManager::Instance().FirstEverAppOpen()); }},
    {"has_logged_in", [] { return JsonValue(TelemetryFields::login().hasSucceeded); }},
    {"server_region", [] { return JsonValue(TelemetryFields::login().serverRegion); }},
    {"isp",
     [] {
       const GameLaunchData* launch = TelemetryFields::login().launch;
       return launch ? launch->Isp : JsonValue(noText);
     }},
    {"network_protocol",
     [] { return JsonValue(TelemetryFields::login().networkProtocol == ProtocolType::ENet ? "ENet" : "TCP"); }},
};

}  // namespace

// The null for an unknown name differs from "not available": the manager leaves a null out of the
// event, but adds the constants from this table like other values.
JsonValue TelemetryFields::GetFieldValueForFieldName(std::string_view fieldName) {
  const auto* field = std::ranges::find(fields, fieldName, &Field::name);
  return field == std::end(fields) ? JsonValue() : field->value();
}

}  // namespace corvane
