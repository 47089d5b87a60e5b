#include "assets/BundleManifest.h"

#include <algorithm>

#include "foundation/Errors.h"
#include "foundation/Table.h"
#include "foundation/TextTools.h"

namespace corvane {
namespace {

constexpr std::string_view columns = "bundle,hash,bytes,dependencies";

bool IsHash(std::string_view text) {
  return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

}  // namespace

bool BundleManifest::IsBundleName(std::string_view name) {
  return !name.empty() && name.size() <= 100 && name[0] != '.' &&
         name.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_-.") == name.npos;
}

BundleManifest BundleManifest::Parse(std::string_view text) {
  if (!text.starts_with(columns)) throw FormatError("AssetBundleManifest: the header is missing");
  BundleManifest manifest;
  for (const Row row : Table("AssetBundleManifest", text, Table::Cells::Plain)) {
    const std::string name(row.Key());
    const std::string dependencies = row.GetOr("dependencies", "");
    const auto names = Split(dependencies, ' ');
    Entry entry{row.Get<std::string>("hash"), row.Get<std::uint64_t>("bytes"), {names.begin(), names.end()}};
    if (!IsBundleName(name)) throw FormatError("AssetBundleManifest: '" + name + "' is not a valid bundle name");
    if (!IsHash(entry.hash)) throw FormatError("AssetBundleManifest: '" + name + "' has an invalid hash");
    manifest.bundles_.insert_or_assign(name, std::move(entry));
  }
  return manifest;
}

std::string BundleManifest::ToText() const {
  std::string text = std::string(columns) + '\n';
  for (const auto& [name, entry] : bundles_) {
    text += name + ',' + entry.hash + ',' + std::to_string(entry.bytes) + ',';
    for (const std::string& dependency : entry.dependencies) text += dependency + ' ';
    if (text.back() == ' ') text.pop_back();
    text += '\n';
  }
  return text;
}

const BundleManifest::Entry* BundleManifest::Find(std::string_view name) const {
  const auto entry = bundles_.find(name);
  return entry == bundles_.end() ? nullptr : &entry->second;
}

std::vector<std::string> BundleManifest::AllDependencies(std::string_view name) const {
  std::vector<std::string> all;
  const auto add = [&](std::string_view of) {
    if (const Entry* entry = Find(of))
      for (const std::string& dependency : entry->dependencies)
        if (dependency != name && Find(dependency) && !std::ranges::count(all, dependency)) all.push_back(dependency);
  };
  add(name);
  // Copy each name, because the list grows in the loop.
  for (std::size_t i = 0; i < all.size(); ++i) add(std::string(all[i]));
  return all;
}

}  // namespace corvane
