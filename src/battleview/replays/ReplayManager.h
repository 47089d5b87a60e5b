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

/// A recorded battle that is kept on this device.
struct ReplayManagerEntry {
  QxGukey uniqueID;
  DateTime savedDate;
  std::string name;
  bool playerWon = true;
  bool shared = false;  ///< others can load it
  MissionType missionType = MissionType::Unknown;

  static std::string FileNameOf(const QxGukey& id) { return id.ToString() + ".replay"; }
};

struct ReplayDeletedMessage : EventManagerEvent {
  explicit ReplayDeletedMessage(const QxGukey& uniqueID) : uniqueID(uniqueID) {}
  QxGukey uniqueID;
};

/// The player shows the guild a battle that others can load now.
struct ShareReplay : EventManagerEvent {
  explicit ShareReplay(const QxGukey& replayID) : replayID(replayID) {}
  QxGukey replayID;
};

/// Keeps the latest recorded battles, and exchanges them with the server of recordings.
class ReplayManager final : public IService, public Tracked {
 public:
  static constexpr std::size_t MAXIMUM_ENTRIES = 51;

  ReplayManager();

  /// The newest first.
  const std::vector<ReplayManagerEntry>& sortedEntries() const { return sortedEntries_; }
  bool HasEntryForUniqueID(const QxGukey& id) const { return Find(id) != nullptr; }

  /// The oldest ones make room for it.
  void SaveReplayDataToDisk(const ReplayData& data);
  void DeleteEntry(const QxGukey& id);
  /// Null, which is reported, when there is none that can be read.
  std::shared_ptr<ReplayData> Load(const QxGukey& id) const;
  /// Nothing happens without an entry of that id; one that cannot be read is told to the player.
  void PlayEntryWithGukey(const QxGukey& id) const;

  /// Each calls back exactly once.
  void UploadReplay(const QxGukey& id, std::function<void(bool success)> callback = {});
  using OnReplayDownloaded = std::function<void(std::shared_ptr<ReplayData> replay)>;  ///< null when it failed
  void DownloadReplay(const QxGukey& id, OnReplayDownloaded callback);

  /// With the guild, where there is one.
  static bool CanShare();

 private:
  const ReplayManagerEntry* Find(const QxGukey& id) const;
  void Save();

  std::vector<ReplayManagerEntry> sortedEntries_;
};

}  // namespace corvane
