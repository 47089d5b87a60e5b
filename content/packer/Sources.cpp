#include "content/packer/Sources.h"

#include "assets/Bundle.h"
#include "engine/files/Files.h"
#include "foundation/Errors.h"

namespace corvane::content {

namespace fs = std::filesystem;
using engine::Files;

namespace {

bool Matches(std::string_view text, std::string_view pattern) {
  const std::size_t star = pattern.find('*');
  if (star == pattern.npos) return text == pattern;
  if (!text.starts_with(pattern.substr(0, star))) return false;
  for (text.remove_prefix(star);; text.remove_prefix(1)) {
    if (Matches(text, pattern.substr(star + 1))) return true;
    if (text.empty()) return false;
  }
}

}  // namespace

Sources::Sources(const fs::path& folder, fs::path kept) : kept_(std::move(kept)) {
  for (fs::recursive_directory_iterator entry(folder), end; entry != end; ++entry) {
    const std::string path = entry->path().lexically_relative(folder).generic_string();
    if (path == "packer") entry.disable_recursion_pending();
    if (!entry->is_regular_file() || path.ends_with(".md") || entry->path().filename().string().starts_with('.'))
      continue;
    auto data = Files::Read(entry->path());
    if (!data) throw Error("Cannot read " + entry->path().string());
    Put(path, *std::move(data));
  }
}

std::vector<std::string> Sources::Find(std::string_view pattern) const {
  std::vector<std::string> found;
  for (const auto& [path, data] : files_)
    if (Matches(path, pattern)) found.push_back(path);
  return found;
}

const std::string& Sources::Read(std::string_view path) const {
  const auto file = files_.find(path);
  if (file == files_.end()) throw KeyError("There is no content/" + std::string(path));
  return file->second;
}

std::string Sources::Once(std::string_view name, const std::vector<std::string_view>& inputs,
                          const std::function<std::string()>& make) {
  std::string hashes(name);
  for (const std::string_view input : inputs) hashes += ContentHash(input);
  const std::string key = ContentHash(hashes);
  {
    const std::lock_guard lock(usedMutex_);
    used_.insert(key);
  }
  if (auto known = Files::Read(kept_ / key)) return *std::move(known);
  std::string made = make();
  Files::Write(kept_ / key, made, Files::Flush::No);
  return made;
}

void Sources::ForgetUnused() const {
  for (const std::string& name : Files::List(kept_))
    if (!used_.contains(name)) Files::Delete(kept_ / name);
}

std::string AssetName(std::string_view path) { return fs::path(path).stem().string(); }

}  // namespace corvane::content
