#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "battle/flow/MissionType.h"
#include "engine/Routine.h"
#include "foundation/DateTime.h"
#include "foundation/EventManager.h"
#include "foundation/QxGukey.h"
#include "foundation/Services.h"
#include "foundation/Tracked.h"

namespace corvane {

class JsonObject;
class ReplayData;

/// A recorded battle on this device.
struct ReplayManagerEntry {
  QxGukey uniqueID;
  DateTime savedDate;
  std::string name;
  bool playerWon = true;
  bool shared = false;  ///< uploaded, so that others can watch it
  MissionType missionType = MissionType::Unknown;

  static std::string FileNameOf(const QxGukey& id) { return id.ToString() + ".replay"; }
};

struct ReplayDeletedMessage : EventManagerEvent {
  explicit ReplayDeletedMessage(const QxGukey& uniqueID) : uniqueID(uniqueID) {}
  QxGukey uniqueID;
};

/// Fired when the player shares an uploaded battle with the guild.
struct ShareReplay : EventManagerEvent {
  explicit ShareReplay(const QxGukey& replayID) : replayID(replayID) {}
  QxGukey replayID;
};

/// Stores the latest recorded battles and exchanges them with the replay server.
class ReplayManager final : public IService, public Tracked {
 public:
  static constexpr std::size_t MAXIMUM_ENTRIES = 51;

  ReplayManager();

  /// Newest first.
  const std::vector<ReplayManagerEntry>& sortedEntries() const { return sortedEntries_; }
  bool HasEntryForUniqueID(const QxGukey& id) const { return Find(id) != nullptr; }

  /// Deletes the oldest ones if necessary.
  void SaveReplayDataToDisk(const ReplayData& data);
  void DeleteEntry(const QxGukey& id);
  /// Reports missing and invalid replays and returns null.
  std::shared_ptr<ReplayData> Load(const QxGukey& id) const;
  /// Does nothing if the id is unknown. Tells the player if the replay is invalid.
  void PlayEntryWithGukey(const QxGukey& id) const;

  /// Both functions call back exactly once.
  void UploadReplay(const QxGukey& id, std::function<void(bool success)> callback = {});
  using OnReplayDownloaded = std::function<void(std::shared_ptr<ReplayData> replay)>;  ///< null after a failure
  void DownloadReplay(const QxGukey& id, OnReplayDownloaded callback);

  /// True if the player has a guild and sharing is enabled.
  static bool CanShare();

 private:
  const ReplayManagerEntry* Find(const QxGukey& id) const;
  void Save();

  std::vector<ReplayManagerEntry> sortedEntries_;
};

}  // namespace corvane
