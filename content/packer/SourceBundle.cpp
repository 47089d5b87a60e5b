#include "content/packer/SourceBundle.h"

#include "foundation/Errors.h"
#include "foundation/TextTools.h"

namespace corvane::content {
std::vector<SourceBundle> SourceBundle::FindAll(const Sources& sources) {
  std::vector<SourceBundle> bundles;
  for (const std::string& path : sources.Find("bundles/*")) {
    const std::size_t start = sizeof "bundles/" - 1, end = path.find('/', start);
    if (end == path.npos) throw FormatError("content/" + path + " must be in the folder of a bundle");
    const std::string name = path.substr(start, end - start);
    if (bundles.empty() || bundles.back().name_ != name) bundles.emplace_back().name_ = name;
    bundles.back().Add(path, sources.Get(path));
  }
  for (const SourceBundle& bundle : bundles) {
    const std::string where = "content/bundles/" + bundle.name_;
    if (!BundleManifest::IsBundleName(bundle.name_))
      throw FormatError(where + ": names of bundles are in lower case, with digits, '-', '_' and '.'");
    for (const std::string& dependency : bundle.dependencies_)
      if (std::ranges::find(bundles, dependency, &SourceBundle::name_) == bundles.end())
        throw FormatError(where + "/dependencies.txt: there is no bundle '" + dependency + "'");
  }
  return bundles;
}

void SourceBundle::Add(const std::string& path, const SourceFilePtr& file) {
  if (path == "bundles/" + name_ + "/dependencies.txt") {
    const auto names = Split(file->Data(), '\n');
    dependencies_.assign(names.begin(), names.end());
    return;
  }
  const auto [other, added] = assets_.emplace(LowerCase(AssetName(path)), Asset{path, file});
  if (!added) throw FormatError("Two files of one name: content/" + other->second.path + " and content/" + path);
}

std::string SourceBundle::Key(Bundle::Packing packing) const {
  std::string all = packing == Bundle::Packing::Small ? "1 small" : "1";
  for (const auto& [name, asset] : assets_) all += '\n' + name + ' ' + asset.file->Hash();
  return ContentHash(all);
}

std::string SourceBundle::Pack(Bundle::Packing packing) const {
  std::vector<SourceFilePtr> files;
  for (const auto& [name, asset] : assets_) files.push_back(asset.file);
  OnAllCores(files.size(), [&](std::size_t i) { files[i]->Data(); });  // some files take long to create
  std::map<std::string, std::string_view> assets;
  for (const auto& [name, asset] : assets_) assets.emplace(name, asset.file->Data());
  return Bundle::Pack(assets, packing);
}

}  // namespace corvane::content
