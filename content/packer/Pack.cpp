#include "content/packer/Pack.h"

#include <atomic>
#include <cstdio>
#include <future>
#include <thread>

#include "assets/Bundle.h"
#include "assets/BundleManifest.h"
#include "content/packer/Sources.h"
#include "content/packer/Steps.h"
#include "engine/files/Files.h"
#include "foundation/Errors.h"

namespace corvane::content {
namespace {

namespace fs = std::filesystem;
using engine::Files;

/// What happens to the sources before they are packed, in this order.
const std::vector<void (*)(Sources&)> steps = {};

/// The folder as it should be: by path inside it.
using Folder = std::map<std::string, std::string>;

void Write(const fs::path& folder, const Folder& files) {
  fs::create_directories(folder);
  for (const auto& [path, data] : files)
    if (Files::Read(folder / path) != data) Files::Write(folder / path, data, Files::Flush::No);
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file() && !files.contains(entry.path().lexically_relative(folder).generic_string()))
      fs::remove(entry.path());
}

struct SourceBundle {
  std::string name;
  std::map<std::string, std::string_view> assets;  // by name
  std::map<std::string, std::string> paths;        // where each comes from
  BundleManifest::Entry entry;
  std::string packed;

  void Add(const std::string& path, std::string_view data) {
    const std::string asset = LowerCase(AssetName(path));
    const auto [other, added] = paths.emplace(asset, path);
    if (!added) throw FormatError("Two files of one name: content/" + other->second + " and content/" + path);
    assets.emplace(asset, data);
  }

  void Pack(Sources& sources) {
    std::vector<std::string_view> inputs;
    for (const auto& [asset, data] : assets) inputs.insert(inputs.end(), {asset, data});
    packed = sources.Once("bundle 1", inputs, [this] { return Bundle::Pack(assets); });
    entry.hash = ContentHash(packed);
    entry.bytes = packed.size();
  }
};

/// The names in a file "dependencies.txt", one a line.
std::vector<std::string> ReadDependencies(std::string_view text) {
  std::vector<std::string> names;
  for (std::size_t end; !text.empty(); text.remove_prefix(std::min(end + 1, text.size()))) {
    end = std::min(text.find('\n'), text.size());
    if (end > 0) names.emplace_back(text.substr(0, end));
  }
  return names;
}

std::vector<SourceBundle> FindBundles(const Sources& sources) {
  std::vector<SourceBundle> bundles;
  for (const std::string& path : sources.Find("bundles/*")) {
    const std::size_t start = sizeof "bundles/" - 1, end = path.find('/', start);
    const std::string name = path.substr(start, end - start);
    if (end == path.npos) throw FormatError("content/" + path + " belongs into the folder of a bundle");
    if (!BundleManifest::IsBundleName(name))
      throw FormatError("content/bundles/" + name + ": names of bundles are in lower case, with digits, '-', '_', '.'");
    if (bundles.empty() || bundles.back().name != name) bundles.emplace_back().name = name;
    if (path.substr(end) == "/dependencies.txt")
      bundles.back().entry.dependencies = ReadDependencies(sources.Read(path));
    else
      bundles.back().Add(path, sources.Read(path));
  }
  return bundles;
}

/// On all cores.
template <class Item, class Work>
void ForEach(std::vector<Item>& items, const Work& work) {
  std::atomic<std::size_t> next = 0;
  const auto run = [&] {
    for (std::size_t i; (i = next++) < items.size();) work(items[i]);
  };
  std::vector<std::future<void>> workers;
  for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i)
    workers.push_back(std::async(std::launch::async, run));
  run();
  for (auto& worker : workers) worker.get();
}

}  // namespace

void Pack(const fs::path& content, const fs::path& target) {
  Sources sources(content, target / "kept");
  for (const auto step : steps) step(sources);

  for (const std::string& path : sources.Find("*"))
    if (!path.starts_with("builtin/") && !path.starts_with("bundles/"))
      throw FormatError("No step of the packer knows what to do with content/" + path);

  Folder builtIn;
  for (const std::string& path : sources.Find("builtin/*")) builtIn.emplace(path.substr(8), sources.Read(path));
  Write(target / "builtin", builtIn);

  std::vector<SourceBundle> bundles = FindBundles(sources);
  ForEach(bundles, [&](SourceBundle& bundle) { bundle.Pack(sources); });
  Folder files;
  BundleManifest::Entries entries;
  for (SourceBundle& bundle : bundles) {
    files.emplace(bundle.name, std::move(bundle.packed));
    entries.emplace(bundle.name, std::move(bundle.entry));
  }
  for (const auto& [name, entry] : entries)
    for (const std::string& dependency : entry.dependencies)
      if (!entries.contains(dependency))
        throw FormatError("content/bundles/" + name + "/dependencies.txt: there is no bundle '" + dependency + "'");
  const std::string manifest = BundleManifest(std::move(entries)).ToText();
  files.emplace(BundleManifest::name, Bundle::Pack({{BundleManifest::name, manifest}}));
  Write(target / "bundles", files);
  sources.ForgetUnused();
}

}  // namespace corvane::content
