/*
 * Turns tracked events into JSON records and passes them to an uploader. Telemetry::Track finds
 * the manager, TrackEvent completes the properties from the table of events, picks a stream and
 * queues the finished text. The methods for installation, login and attribution build on
 * TrackEvent. They keep marks in the device's preferences, so that one-time events and open
 * reports survive a restart. StartingNewLoginAttempt should come before the progress events of an
 * attempt, and WillLoginToServer before its connection, because they reset the clock and the
 * session id.
 */
#include "services/TelemetryManager.h"

#include <algorithm>

#include "battle/flow/events.h"
#include "engine/files/Preferences.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"
#include "gamedata/GameDataManager.h"
#include "net/ReliableRequestProcessor.h"
#include "services/Telemetry.h"
#include "services/TelemetryFields.h"
#include "session/BuildConfig.h"
#include "session/GameLaunchData.h"
#include "session/Session.h"

namespace corvane {
namespace {

using engine::Preferences;

class Upload final : public ReliableRequestProcessor {
 public:
  explicit Upload(std::string endpoint)
      : ReliableRequestProcessor({.folder = "telemetry", .maxBatchSize = 1, .batchingDelayInSecs = 0.5}),
        endpoint_(std::move(endpoint)) {}
  // Has to happen here and not in the base's destructor: by then endpoint_ is gone and MakeRequest
  // no longer reaches this override.
  ~Upload() override { StoreIncoming(); }

 private:
  engine::WebRequest MakeRequest(const std::string& data) const override {
    engine::WebRequest request;
    request.method = engine::WebRequest::Method::Post;
    request.address = endpoint_;
    request.headers = {{"Content-Type", "application/json"}};
    request.body = data;
    request.redirects = 0;
    return request;
  }

  const std::string endpoint_;
};

/// True for the first call on this device.
bool IsFirst(const char* preference) {
  // The mark is set before the caller does anything, so asking uses up the single true answer.
  // Call this only when the event is about to be tracked.
  if (Preferences::Has(preference)) return false;
  Preferences::SetInt(preference, 1);
  return true;
}

/// True if the caller had no value.
bool IsNotAvailable(const JsonValue& value) {
  using Kind = JsonValue::Kind;
  // Only the reserved constants count as missing. Zero, false and an empty text are real values
  // and stay in the event.
  const Kind kind = value.GetKind();
  if (const std::string* text = value.AsString()) return *text == TelemetryFields::STR_NOT_AVAILABLE;
  return (kind == Kind::Int && value.To<std::int32_t>() == TelemetryFields::INT_NOT_AVAILABLE) ||
         (kind == Kind::Double && value.To<double>() == TelemetryFields::FLOAT_NOT_AVAILABLE);
}

}  // namespace

void Telemetry::Track(std::string_view eventName, const JsonObject& properties) {
  if (auto* manager = Services::Find<TelemetryManager>()) return manager->TrackEvent(eventName, properties);
  // Without a service, as in tools and tests.
  Logger::Log(std::string(eventName) + ' ' + properties.ToJson());
}

// Losing focus sets the flag and regaining it doesn't clear it; only WillLoginToServer does. Both
// callbacks hold a pointer to this manager, so it must stay at its address while they are
// registered. They are registered last, when upload_ is ready for their events.
TelemetryManager::TelemetryManager(const std::string& endpoint)
    : upload_(endpoint.empty() ? nullptr : std::make_unique<Upload>(endpoint)),
      loginStartTime_(Clock::Seconds()),
      focus_(engine::Driver::Current().OnFocus([this](bool focused) { newSessionIDOnNextConnect_ |= !focused; })),
      debugWins_(EventManager::Listen<DebugWinEvent>([this](const auto&) { TrackEvent("debugwin"); })) {}

// Defined here because the header only declares ReliableRequestProcessor, and unique_ptr needs the
// complete type to delete it.
TelemetryManager::~TelemetryManager() = default;

// --- events ---

void TelemetryManager::TrackEvent(std::string_view eventName, const JsonObject& properties) {
  // Leaving before the fields are collected also means that no ordinal is used up.
  if (!upload_) return;
  const auto event = PopulateEventPropertiesForEventName(eventName, properties);
  if (!event) return;
  const JsonObject record{{"stream", GetStreamForEvent(eventName)}, {"event", *event}};
  // The text is made now and captured, so the record keeps the values of this moment whenever the
  // processor asks for it.
  upload_->ProcessRequest([text = record.ToJson()] { return text; });
}

// For example, "install" goes to "corvane-telemetry", "loginprogress" to "corvane-funnel" and
// "showtimeddialog" to "corvane-prod-showtimeddialog". The names must match exactly, including
// case.
std::string TelemetryManager::GetStreamForEvent(std::string_view eventName) {
  constexpr std::string_view general[] = {"debugwin",     "install",       "installattribution", "launchedfromnotif",
                                          "loginfailure", "memorywarning", "tutorialreport"};
  if (std::ranges::count(general, eventName)) return BuildConfig::TELEMETRY_STREAM;
  if (eventName == "loginprogress") return BuildConfig::TELEMETRY_FUNNEL_STREAM;
  return BuildConfig::TELEMETRY_STREAM_PREFIX + std::string(eventName);
}

std::optional<JsonObject> TelemetryManager::PopulateEventPropertiesForEventName(std::string_view eventName,
                                                                                const JsonObject& properties) {
  const CSVRowByKey& events = GameDataManager::telemetryFieldNames();
  const Row row = events.Find(eventName);
  if (!row) {
    Logger::Warning("No telemetry event data for event: " + std::string(eventName), Logger::LocalAndRemote);
    return std::nullopt;
  }
  // The caller's properties come first and win over the automatic values. Those without a column
  // in the table are kept as they are.
  JsonObject event = properties;
  event.Put("event_type", eventName);
  if (const GameLaunchData* launch = TelemetryFields::login().launch) event.Put("client_address", launch->GeoipAddr);
  for (const std::string_view name : events.Columns()) {
    if (!row.GetOr(name, false)) continue;
    if (const JsonValue* given = event.Find(name)) {
      // A caller's "n/a" removes the field and also prevents the automatic value. With dialog_id
      // given as "n/a", the event has no dialog_id even if a dialog is open.
      if (IsNotAvailable(*given)) event.Remove(name);
    } else if (JsonValue value = TelemetryFields::GetFieldValueForFieldName(name); !value.IsNull()) {
      event.Put(name, std::move(value));
    }
  }
  // Part of the record before it becomes text, so a repeated sending of that text carries the same
  // id.
  event.Put("id", QxGukey::NewRandom().ToString());
  return event;
}

// --- start and login ---

void TelemetryManager::TrackInstallStep(const char* step) { TrackEvent("install", {{"install_step", step}}); }

// The flag describes this run only. On later runs the preference exists, so the method returns
// early and the flag stays false.
void TelemetryManager::TrackFirstEverAppOpen() {
  if (!IsFirst("first_ever_app_open")) return;
  TrackInstallStep("first_ever_app_open");
  firstEverAppOpen_ = true;
}

void TelemetryManager::TrackInstallEvent() {
  if (IsFirst("initial_install")) TrackInstallStep("initial_install");
}

// Unlike the other installation steps, this one reports every call: the first on a device as the
// initial download, later ones as patches.
void TelemetryManager::TrackDownloadRequested() {
  TrackInstallStep(IsFirst("initial_download_requested") ? "initial_download_requested" : "patch_requested");
}

void TelemetryManager::StartingNewLoginAttempt() { loginStartTime_ = Clock::Seconds(); }

// Times count from the latest StartingNewLoginAttempt, or from construction if there was none. A
// start at 10.0 s and an event at 12.3456 s give 2345 ms.
void TelemetryManager::TrackLoginProgressEvent(std::string_view loginStatus) {
  TrackEvent("loginprogress", {{"login_status", loginStatus},
                               {"elapsed_ms", TruncateToInt32((Clock::Seconds() - loginStartTime_) * 1000)}});
}

void TelemetryManager::WillLoginToServer() {
  // exchange reads and clears the flag, so several losses of focus lead to one new id, and a
  // repeated login without one keeps the id. It runs before the attribution report, which thus
  // belongs to the new session.
  if (std::exchange(newSessionIDOnNextConnect_, false)) sessionID_ = QxGukey::NewRandom();
  if (Preferences::Has(NEEDS_TO_REPORT_NEW_ATTR_DATA_KEY)) ReportAttribution();
}

// --- other events ---

void TelemetryManager::TrackDidReceiveMemoryWarning(bool sendEvent) {
  // Counted even if no event is wanted, so the total covers every warning.
  ++memoryWarnings_;
  if (sendEvent) TrackEvent("memorywarning");
}

void TelemetryManager::AdSDKNetworkAttributionChanged() {
  // Stored before the check for a player, so that the report isn't lost if the program ends before
  // the next login.
  Preferences::SetInt(NEEDS_TO_REPORT_NEW_ATTR_DATA_KEY, 1);
  // Otherwise the next login reports it.
  if (Session::Current().HasLocalPlayer()) ReportAttribution();
}

void TelemetryManager::ReportAttribution() {
  // Stored by the service that determines it.
  const std::string network = Preferences::GetString("most_recent_attr_network_name", "n/a");
  const std::string campaign = Preferences::GetString("most_recent_attr_campaign_id", "n/a");
  // One known value is enough for a report; only if both are missing is there nothing to tell.
  if (network == TelemetryFields::STR_NOT_AVAILABLE && campaign == TelemetryFields::STR_NOT_AVAILABLE)
    return Logger::Log("Discarding attribution data report");
  TrackEvent("installattribution", {{"install_attribution_network", network}, {"install_campaign", campaign}});
  Logger::Log("Reporting new attribution data: " + network + " campaign: " + campaign);
  // Cleared only after the event was handed over, so an interruption before this point leaves the
  // report due at the next login.
  Preferences::Delete(NEEDS_TO_REPORT_NEW_ATTR_DATA_KEY);
}

}  // namespace corvane
