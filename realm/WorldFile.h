#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "engine/files/FileLock.h"
#include "engine/files/TemporaryFolder.h"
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
  /// Writes the world if it has changed.
  void Write(const JsonObject& world);

  /// Returns the folder for uploaded replays. It is next to the file, or temporary if nothing is saved.
  std::filesystem::path Replays() const;
  /// Returns a problem with the file that players must know about, or null.
  const Announcement* Trouble() const { return trouble_; }

 private:
  std::filesystem::path path_;
  std::optional<engine::FileLock> lock_;
  const Announcement* trouble_ = nullptr;
  std::string written_;
  engine::TemporaryFolder temporary_;
};

}  // namespace corvane::realm
