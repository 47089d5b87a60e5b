#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "engine/files/FileLock.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/Json.h"
#include "realm/game/Announcement.h"

namespace corvane::realm {

/// The file in which a realm keeps its world from run to run. Without a path nothing is kept.
class WorldFile {
 public:
  /// Locks the file. If another realm uses it, this one keeps nothing.
  explicit WorldFile(std::filesystem::path path);

  bool IsKept() const { return !path_.empty(); }
  /// The world of the last run; empty if there is none. A broken file is put aside.
  JsonObject Read();
  /// Does nothing while the world stays the same.
  void Write(const JsonObject& world);

  /// The folder for replays that players upload. It lies beside the file, or goes with the realm.
  std::filesystem::path Replays() const;
  /// What players must know about the file. Null if all is well.
  const Announcement* Trouble() const { return trouble_; }

 private:
  std::filesystem::path path_;
  std::optional<engine::FileLock> lock_;
  const Announcement* trouble_ = nullptr;
  std::string written_;
  engine::TemporaryFolder temporary_;
};

}  // namespace corvane::realm
