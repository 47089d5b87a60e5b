#include "content/packer/Sources.h"

#include "assets/Bundle.h"
#include "engine/files/Files.h"
#include "foundation/Errors.h"
#include "foundation/Parallel.h"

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

SourceFile::SourceFile(std::string data) : hash_(ContentHash(data)), data_(std::move(data)) {}

const std::string& SourceFile::Data() const {
  if (make_) std::call_once(made_, [this] { data_ = make_(); });
  return data_;
}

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

const SourceFilePtr& Sources::Get(std::string_view path) const {
  const auto file = files_.find(path);
  if (file == files_.end()) throw KeyError("There is no content/" + std::string(path));
  return file->second;
}

void Sources::Put(const std::string& path, std::string data) {
  files_[path] = std::make_shared<const SourceFile>(std::move(data));
}

void Sources::Put(const std::string& path, std::string_view work, const std::vector<SourceFilePtr>& inputs,
                  std::function<std::string()> make, Keep keep) {
  std::string all(work);
  for (const SourceFilePtr& input : inputs) all += ' ' + input->Hash();
  const std::string hash = ContentHash(all);
  if (keep == Keep::Yes) {
    used_.insert(hash);
    make = [file = kept_ / hash, make = std::move(make)] {
      if (auto known = Files::Read(file)) return *std::move(known);
      std::string made = make();
      Files::Write(file, made, Files::Flush::No);
      return made;
    };
  }
  files_[path] = std::make_shared<const SourceFile>(hash, std::move(make));
}

SourceFilePtr Sources::Take(std::string_view path) {
  SourceFilePtr file = Get(path);
  files_.erase(files_.find(path));
  return file;
}

void Sources::ForgetUnused() const {
  for (const std::string& name : Files::List(kept_))
    if (!used_.contains(name)) Files::Delete(kept_ / name);
}

void OnAllCores(std::size_t count, const std::function<void(std::size_t)>& work) {
  std::vector<std::exception_ptr> errors(count);
  std::vector<std::function<void()>> jobs;
  for (std::size_t i = 0; i < count; ++i)
    jobs.push_back([&, i] {
      try {
        work(i);
      } catch (...) {
        errors[i] = std::current_exception();
      }
    });
  RunParallel(jobs);
  for (const std::exception_ptr& error : errors)
    if (error) std::rethrow_exception(error);
}

std::string AssetName(std::string_view path) { return fs::path(path).stem().string(); }

}  // namespace corvane::content
