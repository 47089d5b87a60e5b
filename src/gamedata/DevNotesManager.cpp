#include "gamedata/DevNotesManager.h"

#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/web/Web.h"
#include "foundation/LocalizationService.h"
#include "foundation/Logger.h"
#include "gamedata/GameData.h"

namespace corvane {
namespace {

using engine::Files;
using engine::Preferences;

constexpr double timeoutSeconds = 2.5;  // for each of the two requests

/// Returns an empty text if there are no notes.
engine::RoutineOf<std::string> Fetch(std::string address) {
  engine::WebRequest request;
  request.address = std::move(address);
  request.timeoutSeconds = timeoutSeconds;
  const engine::WebCall call = engine::Web::Send(std::move(request));
  const engine::WebReply reply = co_await call.Reply().Arrived();
  co_return reply.Succeeded() ? reply.body : "";
}

}  // namespace

engine::Routine DevNotesManager::LoadDevNotes(std::string contentAddress) {
  const auto* known = Services::Find<DevNotesManager>();
  if (known && known->isPublished) co_return;
  const auto copy = Files::DataFolder() / "devnotes.txt";
  std::string version, notes, log;
  if (GameData::Current().gameDefs.Get("devnotes_from_s3", true)) {
    log = "from s3 by gamedef\nsending version web request..";
    version = co_await Fetch(contentAddress + "devnotes_version.txt");
  }
  if (!version.empty() && version == Preferences::GetString("devnotes_version")) notes = Files::Read(copy).value_or("");
  if (!version.empty() && notes.empty()) {
    log += " [done]\nsending notes web request..";
    notes = co_await Fetch(contentAddress + "devnotes.txt");
    if (!notes.empty() && Logger::Guard([&] { Files::Write(copy, notes, Files::Flush::No); }))
      Preferences::SetString("devnotes_version", version);
  }
  const bool isPublished = !notes.empty();
  if (!isPublished) {
    Logger::Error("Error in LoadDevNotes, used Strings.csv as fallback", Logger::LocalAndRemote, {{"Log", log}});
    auto& texts = Services::Get<LocalizationService>();
    notes = texts.GetLocalizedString("devnotes");
    version = texts.GetLocalizedString("devnotes_version");
  }
  Services::Set(std::make_shared<DevNotesManager>(std::move(notes), std::move(version), isPublished));
}

bool DevNotesManager::HasViewedCurrentVersion() const {
  return Preferences::Has("last_devnotes_version") &&
         Preferences::GetString("last_devnotes_version") == devNotesVersion;
}

void DevNotesManager::OnView() { Preferences::SetString("last_devnotes_version", devNotesVersion); }

}  // namespace corvane
