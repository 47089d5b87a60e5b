#include "battleview/replays/ReplayManager.h"

#include "account/AccountGuild.h"
#include "account/ClientAccountData.h"
#include "account/Team.h"
#include "battle/flow/MissionInfo.h"
#include "battle/show/Compressor.h"
#include "battle/show/ReplayData.h"
#include "battle/units/BattleEntity.h"
#include "battleview/replays/ReplayVisualizer.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/web/Web.h"
#include "foundation/EnumTable.h"
#include "foundation/Json.h"
#include "foundation/Localized.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"
#include "session/GameLaunchData.h"
#include "ui/screens/BasicDialogPresenter.h"

namespace corvane {
namespace {

using engine::Files;

constexpr const char* indexKey = "ReplayManager";

std::filesystem::path PathOf(const QxGukey& id) { return Files::DataFolder() / ReplayManagerEntry::FileNameOf(id); }

ReplayManagerEntry Read(const JsonObject& json) {
  const auto file = json.Get<std::string>("saveFileName");
  ReplayManagerEntry entry;
  entry.uniqueID = QxGukey(file.substr(0, file.rfind('.')));
  entry.savedDate = TimeTools::FromDouble(json.Get<double>("savedDate"));
  entry.name = json.Get<std::string>("name");
  entry.playerWon = json.GetOr("playerWon", true);
  entry.shared = json.GetOr("shared", false);
  entry.missionType = FindEnum(json.GetOr("missionType", ""), missionTypeMembers).value_or(MissionType::Unknown);
  return entry;
}

/// Errors must not prevent the deletion of other files.
void DeleteFile(const QxGukey& id) {
  std::error_code error;
  if (!Files::Delete(PathOf(id)) && std::filesystem::exists(PathOf(id), error))
    Logger::Error("Unable to delete replay: " + id.ToString());
}

JsonObject Written(const ReplayManagerEntry& entry) {
  return {{"savedDate", TimeTools::ToDouble(entry.savedDate)},
          {"name", entry.name},
          {"saveFileName", ReplayManagerEntry::FileNameOf(entry.uniqueID)},
          {"playerWon", entry.playerWon},
          {"shared", entry.shared},
          {"missionType", convertToString(entry.missionType, missionTypeMembers)}};
}

}  // namespace

ReplayManager::ReplayManager() {
  const std::string index = engine::Preferences::GetString(indexKey);
  if (index.empty()) return;
  Logger::Guard([&] {
    const JsonObject json = JsonObject::Parse(index);
    if (!json.Has("entries")) return;
    // Invalid entries must not affect the others.
    for (const JsonValue& value : json.GetArray("entries"))
      Logger::Guard([&] {
        if (!value.AsObject()) throw FormatError("An entry is not an object");
        ReplayManagerEntry entry = Read(*value.AsObject());
        if (!Find(entry.uniqueID)) sortedEntries_.push_back(std::move(entry));
      });
  });
}

const ReplayManagerEntry* ReplayManager::Find(const QxGukey& id) const {
  const auto found = std::ranges::find(sortedEntries_, id, &ReplayManagerEntry::uniqueID);
  return found == sortedEntries_.end() ? nullptr : &*found;
}

void ReplayManager::Save() {
  while (sortedEntries_.size() > MAXIMUM_ENTRIES) {
    DeleteFile(sortedEntries_.back().uniqueID);
    sortedEntries_.pop_back();
  }
  JsonArray entries;
  for (const ReplayManagerEntry& entry : sortedEntries_) entries.Add(Written(entry));
  engine::Preferences::SetString(indexKey, JsonObject{{"entries", std::move(entries)}}.ToJson());
}

void ReplayManager::SaveReplayDataToDisk(const ReplayData& data) {
  const MissionInfo& info = *data.missionInfo;
  std::string bytes;
  try {
    bytes = data.ToBytes();
    Files::Write(PathOf(data.uniqueID), bytes, Files::Flush::No);
    Logger::Log("saved replay of " + std::to_string(bytes.size()) + " bytes");
  } catch (const std::exception& error) {
    std::string units;
    for (const auto& unit : info.primaryTeam->getAllEntities()) units += unit->XmlName() + ' ';
    return Logger::Exception(error, "Error saving replay data to disk", Logger::LocalAndRemote,
                             {{"fileSize", std::to_string(bytes.size())},
                              {"characterIDs", units},
                              {"xmlFilename", info.missionXMLFilename},
                              {"missionType", std::string(convertToString(info.missionType, missionTypeMembers))}});
  }
  std::erase_if(sortedEntries_, [&](const auto& entry) { return entry.uniqueID == data.uniqueID; });
  sortedEntries_.insert(sortedEntries_.begin(), {.uniqueID = data.uniqueID,
                                                 .savedDate = data.recordingDate,
                                                 .name = data.name,
                                                 .playerWon = data.playerWon,
                                                 .missionType = info.missionType});
  Save();
}

void ReplayManager::DeleteEntry(const QxGukey& id) {
  if (!Find(id)) return;
  DeleteFile(id);
  std::erase_if(sortedEntries_, [&](const auto& entry) { return entry.uniqueID == id; });
  Save();
  EventManager::Fire(ReplayDeletedMessage(id));
}

std::shared_ptr<ReplayData> ReplayManager::Load(const QxGukey& id) const {
  std::shared_ptr<ReplayData> replay;
  const auto bytes = Find(id) ? Files::Read(PathOf(id)) : std::nullopt;
  if (bytes) Logger::Guard([&] { replay = ReplayData::FromBytes(*bytes); }, Logger::LocalAndRemote);
  if (!replay) Logger::Warning("Unable to play Replay with unique ID: " + id.ToString(), Logger::LocalAndRemote);
  return replay;
}

void ReplayManager::PlayEntryWithGukey(const QxGukey& id) const {
  if (auto replay = Load(id)) return ReplayVisualizer::PlayReplay(std::move(replay));
  if (Find(id))
    BasicDialogPresenter::PresentDefaultBasicCloseDialog({.title = "label_error", .message = "replays_failedtoload"});
}

bool ReplayManager::CanShare() {
  return LocalPlayer().Get<AccountGuild>().HasGuild() && Session::Current().LaunchData().ReplaySharingEnabled;
}

void ReplayManager::UploadReplay(const QxGukey& id, std::function<void(bool success)> callback) {
  const auto done = [this, id](bool success) {
    const auto entry = std::ranges::find(sortedEntries_, id, &ReplayManagerEntry::uniqueID);
    if (!success || entry == sortedEntries_.end()) return;
    entry->shared = true;
    Save();
  };
  std::optional<std::string> bytes = Find(id) ? Files::Read(PathOf(id)) : std::nullopt;
  if (!bytes) {
    Logger::Warning("Upload replay called for a replay that doesn't exist: " + id.ToString());
    if (callback) callback(false);
    return;
  }
  engine::WebRequest request;
  request.method = engine::WebRequest::Method::Put;
  request.address = Session::Current().LaunchData().ReplayUploadURL + ReplayManagerEntry::FileNameOf(id);
  request.body = std::move(*bytes);
  request.timeoutSeconds = 0;
  engine::Web::Send(std::move(request), [done = Bound(this, done), callback](const engine::WebReply& reply) mutable {
    if (!reply.Succeeded())
      Logger::Error("Unable to upload replay: " +
                    (reply.NetworkError() ? reply.error : "status " + std::to_string(reply.status)));
    done(reply.Succeeded());
    if (callback) callback(reply.Succeeded());
  });
}

void ReplayManager::DownloadReplay(const QxGukey& id, OnReplayDownloaded callback) {
  engine::WebRequest request;
  request.address = Session::Current().LaunchData().ReplayDownloadURL + ReplayManagerEntry::FileNameOf(id);
  request.timeoutSeconds = 0;
  request.largestBody = Compressor::largestSize;
  engine::Web::Send(std::move(request), [id, callback = std::move(callback)](const engine::WebReply& reply) {
    if (reply.NetworkError() || reply.status != 200 || reply.body.empty()) {
      Logger::Error(reply.NetworkError()  ? "Unable to download replay: " + reply.error
                    : reply.status != 200 ? "Failed to download replay. Response Code: " + std::to_string(reply.status)
                                          : "Unable to download replay. No Bytes");
      return callback(nullptr);
    }
    std::shared_ptr<ReplayData> replay;
    try {
      replay = ReplayData::FromBytes(reply.body);
    } catch (const std::exception& error) {
      Logger::Exception(error, "Error factorying replay from JSON", Logger::LocalAndRemote,
                        {{"replay uid", id.ToString()}});
      BasicDialogPresenter::PresentDefaultBasicCloseDialog(
          {.title = "label_error", .message = "coop_dungeon_err_no_resp_from_mp_server"});
    }
    callback(std::move(replay));
  });
}

}  // namespace corvane
