#include "assets/Assets.h"

#include <mutex>

#include "assets/AssetFolder.h"
#include "engine/files/Files.h"

namespace corvane {
namespace {

using engine::Files;

const AssetFolder& BuiltIn() {
  static const AssetFolder folder(Files::BuiltInFolder(), AssetFolder::Names::Paths);
  return folder;
}

const AssetFolder& Bundle(std::string_view name) {
  static std::mutex mutex;
  static std::map<std::string, AssetFolder, std::less<>> bundles;
  const std::lock_guard lock(mutex);
  const auto known = bundles.find(name);
  if (known != bundles.end()) return known->second;
  const auto folder = Files::Inside(Files::BuiltInFolder().parent_path() / "bundles", name);
  return bundles.try_emplace(std::string(name), folder, AssetFolder::Names::Flat).first->second;
}

}  // namespace

AssetData Assets::Read(std::string_view bundle, std::string_view name) {
  if (AssetData data = Bundle(LowerCase(bundle)).Read(name)) return data;
  return ReadBuiltIn("bundles/" + std::string(bundle) + '/' + std::string(name));
}

std::vector<std::string> Assets::Names(std::string_view bundle) {
  std::vector<std::string> names;
  for (const auto& [name, file] : Bundle(LowerCase(bundle)).Files()) names.push_back(name);
  return names;
}

AssetData Assets::ReadBuiltIn(std::string_view path) { return BuiltIn().Read(path); }

std::vector<std::string> Assets::BuiltInNames(std::string_view folder) {
  const std::string start = LowerCase(folder) + '/';
  std::vector<std::string> names;
  const auto& files = BuiltIn().Files();
  for (auto file = files.lower_bound(start); file != files.end() && file->first.starts_with(start); ++file)
    names.push_back(file->first);
  return names;
}

engine::Answer<Loaded<AssetData>> Assets::Load(std::string bundle, std::string name) {
  engine::Answer<Loaded<AssetData>> answer;
  if (AssetData data = Read(bundle, name))
    answer.Set({data, {}});
  else
    answer.Set({{}, "There is no '" + name + "' in the bundle '" + bundle + "'"});
  return answer;
}

}  // namespace corvane
