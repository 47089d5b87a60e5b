#include "engine/files/Preferences.h"

#include "engine/files/Files.h"
#include "foundation/Json.h"
#include "foundation/Logger.h"

namespace engine {
namespace {

using corvane::JsonObject;
using corvane::Logger;

/// What is kept in one data folder. Tests move on to fresh folders, and the values go with them.
struct Store {
  std::filesystem::path file;
  JsonObject values;
  bool changed = false;

  void Save() {
    if (!changed) return;
    changed = false;  // also when it fails: the next change tries again
    Logger::Guard([this] { Files::Write(file, values.ToJson()); });
  }
};

Store& Current() {
  static Store store;
  if (std::filesystem::path file = Files::DataFolder() / "preferences.json"; file != store.file) {
    store.Save();
    store = {std::move(file), {}};
    if (const auto text = Files::Read(store.file)) Logger::Guard([&] { store.values = JsonObject::Parse(*text); });
  }
  return store;
}

template <class T>
void Set(std::string_view name, T value) {
  Store& store = Current();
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

}  // namespace engine
