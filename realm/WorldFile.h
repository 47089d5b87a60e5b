#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "engine/files/FileLock.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/DateTime.h"
#include "foundation/Json.h"
#include "realm/game/Announcement.h"

namespace corvane::realm {

/// Stores the world of a realm between runs. Does nothing if the path is empty.
class WorldFile {
 public:
  /// Locks the file. If another realm uses it, this one saves nothing.
  explicit WorldFile(std::filesystem::path path);

  bool IsKept() const { return !path_.empty(); }
  /// Returns the saved world, or an empty object. An invalid file is renamed.
  JsonObject Read();
  /// Writes the world if it has changed. If a part of it could not be read, a copy of the old file is kept. Throws if
  /// the disk is full.
  void Write(JsonObject world);
  /// Returns the device's time when the world was written in the last run. Unset if this is the first one.
  DateTime LastWritten() const { return lastWritten_; }

  /// Returns the folder for uploaded replays. It is next to the file, or temporary if nothing is saved.
  std::filesystem::path Replays() const;
  /// Returns a problem with the file that players must know about, or null. Can change with each write.
  const Announcement* Trouble() const { return trouble_; }

 private:
  std::filesystem::path path_;
  std::optional<engine::FileLock> lock_;
  const Announcement* trouble_ = nullptr;
  const Announcement* loss_ = nullptr;  // becomes the trouble as soon as the file can be written
  std::string written_;
  int valuesLeftOut_ = 0;  // the file has all others
  DateTime lastWritten_;
  engine::TemporaryFolder temporary_;
};

}  // namespace corvane::realm
