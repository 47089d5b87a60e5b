/*
 * Keeps the preferences of the current data folder in memory and writes them as one JSON file. The
 * getters and setters go through Current, which loads the file on first use and again when the
 * data folder changes. Changes only mark the store; Save and SaveInBackground turn it into a
 * numbered snapshot, and Versions decides whether that snapshot may still reach the disk.
 */
#include "engine/files/Preferences.h"

#include <mutex>

#include "engine/Background.h"
#include "engine/files/Files.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"

namespace engine {
namespace {

using corvane::JsonObject;
using corvane::Logger;

/// Numbers the versions, so that a slow thread cannot overwrite a newer one.
class Versions {
 public:
  void Write(const std::filesystem::path& file, const std::string& text, std::uint64_t version) {
    // Held during the write too, so that writers take turns. If version 3 is on disk when a slow
    // worker arrives with version 2, the worker returns without writing.
    const std::lock_guard lock(mutex_);
    if (version <= written_[file]) return;
    Files::Write(file, text);
    // Recorded only after success; if the write throws, the version still counts as unwritten and
    // Save tries again.
    written_[file] = version;
  }
  bool IsWritten(const std::filesystem::path& file, std::uint64_t version) {
    const std::lock_guard lock(mutex_);
    return version <= written_[file];
  }

 private:
  std::mutex mutex_;
  std::map<std::filesystem::path, std::uint64_t> written_;
};
Versions& Its() {
  static auto& versions = *new Versions;  // workers can write until the process ends
  return versions;
}

/// The values of one data folder. Tests often switch folders.
struct Store {
  std::filesystem::path file;
  JsonObject values;
  bool changed = false;
  std::uint64_t version = 0;  // last version passed on for writing

  std::function<void()> Writing() {
    // Shared by all stores, because Versions remembers numbers by file. If counting restarted
    // after switching folders and back, new values would look old and be skipped.
    static std::uint64_t last = 0;
    version = ++last;
    changed = false;
    // Captures copies, so a worker does not touch the store while it changes.
    return [file = file, text = values.ToJson(), version = version] {
      Logger::Guard([&] { Its().Write(file, text, version); });
    };
  }
  void Save() {
    // The second check catches a background write that failed or has not run yet, although changed
    // is already false.
    if (changed || !Its().IsWritten(file, version)) Writing()();
  }
};

Store& Current() {
  static Store store;
  if (std::filesystem::path file = Files::DataFolder() / "preferences.json"; file != store.file) {
    // Unsaved values of the previous folder are written before they are replaced. The initial
    // empty store has version 0, which counts as written, so nothing is saved for it.
    store.Save();
    store = {std::move(file), {}};
    if (const auto text = Files::Read(store.file)) Logger::Guard([&] { store.values = JsonObject::Parse(*text); });
  }
  return store;
}

template <class T>
void Set(std::string_view name, T value) {
  Store& store = Current();
  // Setting an equal value does not mark the store, which spares a write.
  if (const auto* old = store.values.Find(name); old && old->ToJson() == corvane::JsonValue(value).ToJson()) return;
  store.values.Put(name, std::move(value));
  store.changed = true;
}

}  // namespace

bool Preferences::Has(std::string_view name) { return Current().values.Has(name); }

std::string Preferences::GetString(std::string_view name, std::string_view fallback) {
  return Current().values.GetOr<std::string>(name, std::string(fallback));
}
std::int32_t Preferences::GetInt(std::string_view name, std::int32_t fallback) {
  return Current().values.GetOr(name, fallback);
}
float Preferences::GetFloat(std::string_view name, float fallback) { return Current().values.GetOr(name, fallback); }

void Preferences::SetString(std::string_view name, std::string_view value) { Set(name, std::string(value)); }
void Preferences::SetInt(std::string_view name, std::int32_t value) { Set(name, value); }
void Preferences::SetFloat(std::string_view name, float value) { Set(name, value); }

void Preferences::Delete(std::string_view name) {
  Store& store = Current();
  store.changed |= store.values.Remove(name);
}

void Preferences::DeleteAll() {
  Store& store = Current();
  store.changed |= store.values.Size() > 0;
  store.values.Clear();
}

void Preferences::Save() { Current().Save(); }
void Preferences::SaveInBackground() {
  if (Store& store = Current(); store.changed) detail::RunInBackground(store.Writing(), [] {});
}

}  // namespace engine
