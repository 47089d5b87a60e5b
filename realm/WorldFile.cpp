#include "realm/WorldFile.h"

#include <unistd.h>

#include <thread>

#include "engine/files/Files.h"
#include "foundation/Logger.h"

namespace corvane::realm {
namespace {

namespace fs = std::filesystem;

constexpr Announcement taken{"The game is open in another window. What you do in this one is not saved.",
                             "Das Spiel ist schon in einem anderen Fenster offen. Was du in diesem tust, wird nicht "
                             "gespeichert."};
constexpr Announcement unwritable{
    "The game cannot write to its folder. What you do now is not saved.",
    "Das Spiel kann nicht in seinen Ordner schreiben. Was du jetzt tust, wird nicht gespeichert."};
constexpr Announcement broken{
    "Your saved game could not be read, so a new one begins. The old file is still there: "
    "realm.json.broken",
    "Dein Spielstand ließ sich nicht lesen, deshalb beginnt ein neuer. Die alte Datei ist "
    "noch da: realm.json.broken"};

constexpr auto replaysStay = std::chrono::days(7);  // longer than chat messages refer to them

void DeleteOldFiles(const fs::path& folder) {
  std::error_code error;
  for (const auto& file : fs::directory_iterator(folder, error))
    if (fs::file_time_type::clock::now() - file.last_write_time(error) > replaysStay) fs::remove(file, error);
}

}  // namespace

WorldFile::WorldFile(fs::path path) : path_(std::move(path)) {
  if (path_.empty()) return;
  if (path_.has_parent_path()) fs::create_directories(path_.parent_path());
  const std::string lock = path_.string() + ".lock";
  // Each write replaces the world file, which would lose the lock. Therefore it has a lock file. The realm of a window
  // that was just closed may still be saving, so this one tries for a second.
  for (int tries = 0; tries < 10 && !(lock_ && *lock_); ++tries) {
    if (tries > 0) std::this_thread::sleep_for(std::chrono::milliseconds(100));
    lock_.emplace(lock, engine::FileLock::Wait::No);
  }
  if (*lock_) {
    DeleteOldFiles(Replays());
  } else {
    trouble_ = access(lock.c_str(), W_OK) == 0 ? &taken : &unwritable;
    path_.clear();
  }
}

JsonObject WorldFile::Read() {
  if (!IsKept() || !fs::exists(path_)) return {};
  try {
    JsonObject world = JsonObject::Parse(engine::Files::Read(path_).value());
    world.GetArray("players");
    return world;
  } catch (const std::exception& error) {
    Logger::Exception(error, "Cannot read the saved world, starting a new one: " + path_.string());
    const fs::path aside = path_.string() + ".broken";
    fs::path older = aside;  // keeps an earlier broken file too
    for (int i = 2; fs::exists(older); ++i) older = aside.string() + std::to_string(i);
    if (older != aside) fs::rename(aside, older);
    fs::rename(path_, aside);
    trouble_ = &broken;
    return {};
  }
}

void WorldFile::Write(const JsonObject& world) {
  std::string text = world.ToJson();
  if (text == written_) return;
  engine::Files::WriteSecret(path_, text);
  written_ = std::move(text);
}

fs::path WorldFile::Replays() const { return IsKept() ? fs::path(path_.string() + ".replays") : temporary_.Path(); }

}  // namespace corvane::realm
