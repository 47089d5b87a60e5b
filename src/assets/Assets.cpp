#include "assets/Assets.h"

#include <mutex>

#include "assets/AssetFolder.h"
#include "assets/BundleCatalogue.h"
#include "engine/files/Files.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

using engine::Files;

const AssetFolder& BuiltIn() {
  static const AssetFolder folder(Files::BuiltInFolder());
  return folder;
}

/// What was packed beside the program.
std::shared_ptr<BundleCatalogue> Catalogue() {
  static const auto packed = BundleCatalogue::OfFolder(Files::BuiltInFolder().parent_path() / "bundles");
  return packed;
}

BundlePtr Find(std::string_view bundle) {
  const auto catalogue = Catalogue();
  return catalogue ? catalogue->Open(catalogue->RemapVariantName(LowerCase(bundle))) : nullptr;
}

}  // namespace

AssetData Assets::Read(std::string_view bundle, std::string_view name) {
  AssetData data;
  if (const BundlePtr open = Find(bundle))
    Logger::Guard([&] { data = open->Read(name); });
  else
    data = ReadBuiltIn("bundles/" + std::string(bundle) + '/' + std::string(name));
  return data;
}

std::vector<std::string> Assets::Names(std::string_view bundle) {
  const BundlePtr open = Find(bundle);
  return open ? open->Names() : std::vector<std::string>();
}

AssetData Assets::ReadBuiltIn(std::string_view path) { return BuiltIn().Read(path); }

std::vector<std::string> Assets::BuiltInNames(std::string_view folder) { return BuiltIn().Names(folder); }

engine::Answer<Loaded<AssetData>> Assets::Load(std::string bundle, std::string name) {
  engine::Answer<Loaded<AssetData>> answer;
  if (AssetData data = Read(bundle, name))
    answer.Set({data, {}});
  else
    answer.Set({{}, "There is no '" + name + "' in the bundle '" + bundle + "'"});
  return answer;
}

}  // namespace corvane
