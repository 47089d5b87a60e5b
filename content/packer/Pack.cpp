/*
 * Runs all conversion steps over the sources and writes the result to the target folder. The steps
 * take the files they understand and put new ones in their place, until only paths under
 * `builtin/` and `bundles/` may remain. The former are written as plain files, the latter are
 * packed on all cores, unless the log of the last build shows that a bundle is still current.
 * Finally a manifest lists all bundles, and files that no longer belong to the output are deleted.
 */
#include "content/packer/Pack.h"

#include "content/packer/SourceBundle.h"
#include "content/packer/Steps.h"
#include "engine/files/Files.h"
#include "foundation/Errors.h"
#include "foundation/Table.h"

namespace corvane::content {
namespace {

namespace fs = std::filesystem;
using engine::Files;

/// Conversions of the sources before packing, in this order.
constexpr void (*steps[])(Sources&) = {
    MakeFigures, MakeHeroes, DrawInlineSprites, DrawPictures, PackDatabase, PackAtlases, StorePictures, PlayScores,
};

// `files` holds paths relative to the folder, with `/` on every platform. The folder must exist,
// or the iterator throws.
void DeleteOthers(const fs::path& folder, const std::set<std::string>& files) {
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file() && !files.contains(entry.path().lexically_relative(folder).generic_string()))
      fs::remove(entry.path());
}

void WriteBuiltIn(const Sources& sources, const fs::path& folder) {
  // Needed even without any files, because DeleteOthers goes through the folder.
  fs::create_directories(folder);
  std::set<std::string> files;
  for (const std::string& source : sources.Find("builtin/*")) {
    // sizeof also counts the terminating zero, hence the - 1: `builtin/GameData/a.csv` becomes
    // `GameData/a.csv`.
    const std::string& file = *files.insert(source.substr(sizeof "builtin/" - 1)).first;
    const std::string& data = sources.Read(source);
    if (Files::Read(folder / file) != data) Files::Write(folder / file, data, Files::Flush::No);
  }
  DeleteOthers(folder, files);
}

/// Packs the bundle if it has changed since the last build. Also repairs bundles of an interrupted build, whose
/// recorded state differs.
BundleManifest::Entry WriteBundle(const SourceBundle& bundle, const Row& earlier, const fs::path& file,
                                  Bundle::Packing packing) {
  BundleManifest::Entry entry{.dependencies = bundle.Dependencies()};
  // An equal key shows that the sources are the same, but not that the file is intact. Therefore
  // its content is also compared with the recorded hash. A bundle without an earlier row is packed
  // in any case.
  const auto packed = earlier && earlier.GetOr("key", "") == bundle.Key(packing) ? Files::Read(file) : std::nullopt;
  if (packed && ContentHash(*packed) == earlier.GetOr("hash", "")) {
    entry.hash = earlier.Get<std::string>("hash");
    entry.bytes = packed->size();
  } else {
    const std::string data = bundle.Pack(packing);
    Files::Write(file, data, Files::Flush::No);
    entry.hash = ContentHash(data);
    entry.bytes = data.size();
  }
  return entry;
}

void WriteBundles(const std::vector<SourceBundle>& bundles, const fs::path& folder, Bundle::Packing packing) {
  // Lies next to the folder and not in it, where DeleteOthers would remove it.
  const fs::path log = folder.parent_path() / "packed.csv";
  // Without a log, a table with no rows takes its place, and every bundle is packed.
  const CSVRowByKey earlier(log, Files::Read(log).value_or("bundle\n"), Table::Cells::Plain);
  // Has its full size from the start, so each task writes to its own element and needs no lock.
  std::vector<BundleManifest::Entry> entries(bundles.size());
  OnAllCores(bundles.size(), [&](std::size_t i) {
    entries[i] = WriteBundle(bundles[i], earlier.Find(bundles[i].Name()), folder / bundles[i].Name(), packing);
  });

  std::string lines = "bundle,key,hash,bytes\n";
  std::set<std::string> files{BundleManifest::name};
  BundleManifest::Entries manifest;
  for (std::size_t i = 0; i < bundles.size(); ++i) {
    const std::string& name = bundles[i].Name();
    // Uses the entry before it is moved into the manifest below.
    lines +=
        name + ',' + bundles[i].Key(packing) + ',' + entries[i].hash + ',' + std::to_string(entries[i].bytes) + '\n';
    files.insert(name);
    manifest.emplace(name, std::move(entries[i]));
  }
  const std::string text = BundleManifest(std::move(manifest)).ToText();
  Files::Write(folder / BundleManifest::name, Bundle::Pack({{BundleManifest::name, text}}), Files::Flush::No);
  DeleteOthers(folder, files);
  // Written last: after an interruption the log still has the old hashes, which do not fit bundles
  // that were already replaced.
  Files::Write(log, lines, Files::Flush::No);
}

}  // namespace

void Pack(const fs::path& content, const fs::path& target, Bundle::Packing packing) {
  Sources sources(content, target / "kept");
  for (const auto step : steps) step(sources);
  // Finds files in a wrong folder or with a wrong ending, which would otherwise be missing from
  // the game without notice.
  for (const std::string& path : sources.Find("*"))
    if (!path.starts_with("builtin/") && !path.starts_with("bundles/"))
      throw FormatError("No step of the packer knows what to do with content/" + path);

  WriteBuiltIn(sources, target / "builtin");
  WriteBundles(SourceBundle::FindAll(sources), target / "bundles", packing);
  sources.ForgetUnused();
}

}  // namespace corvane::content
