#include "realm/WorldFile.h"

#include <unistd.h>

#include <thread>

#include "engine/files/Files.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "realm/game/PlainJson.h"

namespace corvane::realm {
namespace {

namespace fs = std::filesystem;

constexpr Announcement taken{"The game is open in another window. What you do in this one is not saved.",
                             "Das Spiel ist schon in einem anderen Fenster offen. Was du in diesem tust, wird nicht "
                             "gespeichert."};
constexpr Announcement unwritable{
    "The game cannot write to its folder. What you do now is not saved.",
    "Das Spiel kann nicht in seinen Ordner schreiben. Was du jetzt tust, wird nicht gespeichert."};
constexpr Announcement writable{"The game can write to its folder again. Everything is saved.",
                                "Das Spiel kann wieder in seinen Ordner schreiben. Alles ist gespeichert."};
constexpr Announcement incomplete{
    "A part of your saved game could not be read and is missing. The old file is still there: "
    "realm.json.broken",
    "Ein Teil deines Spielstands ließ sich nicht lesen und fehlt. Die alte Datei ist noch da: "
    "realm.json.broken"};
constexpr Announcement broken{
    "Your saved game could not be read, so a new one begins. The old file is still there: "
    "realm.json.broken",
    "Dein Spielstand ließ sich nicht lesen, deshalb beginnt ein neuer. Die alte Datei ist "
    "noch da: realm.json.broken"};

constexpr const char* timeOfWrite = "written";

constexpr auto replaysStay = std::chrono::days(7);  // longer than chat messages refer to them

void DeleteOldFiles(const fs::path& folder) {
  std::error_code error;
  for (const auto& file : fs::directory_iterator(folder, error))
    if (fs::file_time_type::clock::now() - file.last_write_time(error) > replaysStay) fs::remove(file, error);
}

/// Returns the name for a broken world file. An earlier one gets another name.
fs::path FreeNameForBroken(const fs::path& world) {
  const fs::path name = world.string() + ".broken";
  fs::path older = name;
  for (int i = 2; fs::exists(older); ++i) older = name.string() + std::to_string(i);
  if (older != name) fs::rename(name, older);
  return name;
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
  valuesLeftOut_ = valuesLeftOut;
  if (!IsKept() || !fs::exists(path_)) return {};
  try {
    JsonObject world = JsonObject::Parse(engine::Files::Read(path_).value());
    world.GetArray("players");
    lastWritten_.ticks = world.GetOr(timeOfWrite, std::int64_t{0});
    return world;
  } catch (const std::exception& error) {
    Logger::Exception(error, "Cannot read the saved world, starting a new one: " + path_.string());
    fs::rename(path_, FreeNameForBroken(path_));
    loss_ = &broken;
    return {};
  }
}

void WorldFile::Write(JsonObject world) {
  std::string text = world.ToJson();
  if (text == written_) return;
  try {
    if (const int count = valuesLeftOut; count != valuesLeftOut_) {
      if (const auto old = engine::Files::Read(path_)) engine::Files::WriteSecret(FreeNameForBroken(path_), *old);
      valuesLeftOut_ = count;
      loss_ = &incomplete;
    }
    world.Put(timeOfWrite, Clock::UtcNow().ticks);  // added last, because a new time alone must not cause a write
    engine::Files::WriteSecret(path_, world.ToJson());
  } catch (const std::exception&) {
    trouble_ = &unwritable;
    throw;
  }
  written_ = std::move(text);
  if (loss_)
    trouble_ = std::exchange(loss_, nullptr);
  else if (trouble_ == &unwritable)
    trouble_ = &writable;
}

fs::path WorldFile::Replays() const { return IsKept() ? fs::path(path_.string() + ".replays") : temporary_.Path(); }

}  // namespace corvane::realm
