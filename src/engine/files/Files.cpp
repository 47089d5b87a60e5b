/*
 * Reads, writes, lists and maps files, and settles where the program keeps its data and finds its
 * built-in content. Write and WriteSecret both go through Replace, which fills an unfinished file
 * in the target folder and then renames it over the target, so a reader sees either the old or the
 * new content. Failed writes end in Fail, which turns errno into an exception, while Read and
 * MappedFile::Open report failure by returning nothing. The data folder is shared state without a
 * lock, so it must be set and read on one thread.
 */
#include "engine/files/Files.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <system_error>

#include "engine/files/FileLock.h"
#include "engine/files/TemporaryFolder.h"
#include "foundation/Errors.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// List skips names with this prefix, so a file left behind by a crash does not show up as data.
constexpr std::string_view unfinished = ".unfinished-";

/// Name of unfinished files of this thread. After crashes there are at most as many as threads.
const std::string& UnfinishedName() {
  // A thread takes its number on its first call and keeps it: the first thread to write uses
  // .unfinished-0, the next one .unfinished-1.
  static std::atomic<int> threads = 0;
  thread_local const std::string name = std::string(unfinished) + std::to_string(threads++);
  return name;
}

[[noreturn]] void Fail(const char* what, const fs::path& path) {
  // Read before anything else, because building the text can change errno.
  const int reason = errno;
  const std::string text = std::string(what) + ' ' + path.string() + ": " + std::system_category().message(reason);
  if (reason == ENOSPC || reason == EDQUOT || reason == EROFS || reason == EACCES) throw StorageError(text);
  throw corvane::Error(text);
}

/// An open file that is closed automatically.
class Descriptor {
 public:
  Descriptor(const fs::path& path, int flags) : number_(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
  ~Descriptor() {
    if (number_ >= 0) close(number_);
  }
  // A copy would close the same number twice.
  Descriptor(const Descriptor&) = delete;
  explicit operator bool() const { return number_ >= 0; }
  operator int() const { return number_; }

  // Returns nothing for folders and pipes, since only the size of a regular file tells how much
  // there is to read or map.
  std::optional<std::size_t> Size() const {
    struct stat facts {};
    if (fstat(number_, &facts) != 0 || !S_ISREG(facts.st_mode)) return std::nullopt;
    return static_cast<std::size_t>(facts.st_size);
  }

  bool WriteAll(std::string_view data) const {
    // One call may take only a part: if 4 of 10 bytes are written, the next round offers the other
    // 6. A call interrupted by a signal is repeated.
    while (!data.empty()) {
      const ssize_t count = write(number_, data.data(), data.size());
      if (count < 0 && errno != EINTR) return false;
      if (count > 0) data.remove_prefix(static_cast<std::size_t>(count));
    }
    return true;
  }

 private:
  int number_;
};

void MakeFolder(const fs::path& folder, const char* failure = "Cannot create the folder") {
  std::error_code error;
  // A bare file name has an empty parent path, which means the current folder, so there is nothing
  // to create.
  if (!folder.empty()) fs::create_directories(folder, error);
  if (!error) return;
  errno = error.value();
  Fail(failure, folder);
}

void Replace(const fs::path& path, std::string_view data, Files::Flush flush, mode_t readers) {
  MakeFolder(path.parent_path());
  // In the same folder as the target, because rename cannot move a file to another file system.
  const fs::path beside = path.parent_path() / UnfinishedName();
  const FileLock alone(beside);  // another run of the program uses the same names
  // Truncated only after locking, or this could empty a file that another run is still filling.
  // The lock has already created the file, so the mode passed to open has no effect here and other
  // rights need fchmod, which comes before the first byte is written.
  const Descriptor file(beside, O_WRONLY | O_CREAT | O_TRUNC);
  // Without flushing first, a power loss could leave an empty file under the new name.
  if (file && (readers == 0644 || fchmod(file, readers) == 0) && file.WriteAll(data) &&
      (flush == Files::Flush::No || fdatasync(file) == 0) && rename(beside.c_str(), path.c_str()) == 0)
    return;
  // Kept aside because unlink can overwrite the reason that Fail reports.
  const int reason = errno;
  if (file) unlink(beside.c_str());
  errno = reason;
  Fail("Cannot write", path);
}

fs::path DefaultDataFolder() {
  // An empty variable counts as unset.
  if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder) return fs::path(folder) / "corvane";
  const char* home = std::getenv("HOME");
  return (home && *home ? fs::path(home) : fs::temp_directory_path()) / ".local/share/corvane";
}

fs::path DefaultBuiltInFolder() {
  std::error_code error;
  const fs::path program = fs::read_symlink("/proc/self/exe", error);
  // Climbs towards the root: for /opt/game/bin/run it tries /opt/game/bin, /opt/game and /opt. The
  // root is its own parent, which ends the loop.
  for (fs::path folder = program.parent_path(); folder != folder.parent_path(); folder = folder.parent_path())
    if (fs::is_directory(folder / "content/builtin", error)) return folder / "content/builtin";
  return program.parent_path() / "content/builtin";
}

fs::path dataFolder;
std::unique_ptr<TemporaryFolder> temporaryFolder;

}  // namespace

const fs::path& Files::DataFolder() {
  if (dataFolder.empty()) SetDataFolder(DefaultDataFolder());
  return dataFolder;
}

void Files::SetDataFolder(fs::path folder) {
  auto fresh = folder.empty() ? std::make_unique<TemporaryFolder>() : nullptr;
  if (fresh) folder = fresh->Path();
  MakeFolder(folder, "The game cannot save anything, because it cannot create the folder");
  // Reached only once the new folder exists, so an exception above leaves the old setting in
  // place. The last assignment deletes the previous temporary folder, if there was one.
  dataFolder = std::move(folder);
  temporaryFolder = std::move(fresh);
}

const fs::path& Files::BuiltInFolder() {
  static const fs::path folder = DefaultBuiltInFolder();
  return folder;
}

fs::path Files::Inside(const fs::path& folder, std::string_view name) {
  // Inner dots are resolved before the checks: a/../b becomes b and passes, while a/../../b
  // becomes ../b and is refused. A name that ends in a slash has no file name and is refused too,
  // and so is one with a zero byte, which would cut the path short in system calls.
  const fs::path plain = fs::path(name).lexically_normal();
  if (plain.empty() || plain.is_absolute() || *plain.begin() == ".." || *plain.begin() == "." ||
      !plain.has_filename() || name.find('\0') != name.npos)
    throw corvane::ArgumentError("'" + std::string(name) + "' is not inside " + folder.string());
  return folder / plain;
}

std::optional<std::string> Files::Read(const fs::path& path) {
  const Descriptor file(path, O_RDONLY);
  const auto size = file ? file.Size() : std::nullopt;
  if (!size) return std::nullopt;
  std::string data(*size, '\0');
  std::size_t done = 0;
  while (done < data.size()) {
    const ssize_t count = read(file, data.data() + done, data.size() - done);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return std::nullopt;
    if (count == 0) break;  // the file became shorter during reading
    done += static_cast<std::size_t>(count);
  }
  data.resize(done);
  return data;
}

void Files::Write(const fs::path& path, std::string_view data, Flush flush) { Replace(path, data, flush, 0644); }
void Files::WriteSecret(const fs::path& path, std::string_view data) { Replace(path, data, Flush::Yes, 0600); }

// Writes straight into the existing file, without an unfinished copy or a flush. O_APPEND puts the
// data at the current end, even if the file has grown since it was opened.
void Files::Append(const fs::path& path, std::string_view data) {
  MakeFolder(path.parent_path());
  const Descriptor file(path, O_WRONLY | O_CREAT | O_APPEND);
  if (!file || !file.WriteAll(data)) Fail("Cannot write", path);
}

bool Files::Delete(const fs::path& path) { return unlink(path.c_str()) == 0; }

std::vector<std::string> Files::List(const fs::path& folder) {
  std::vector<std::string> names;
  std::error_code error;
  // A folder that is missing or cannot be opened sets the error at once and gives an empty list.
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
    std::string name = entry->path().filename().string();
    if (entry->is_regular_file(error) && !name.starts_with(unfinished)) names.push_back(std::move(name));
  }
  std::ranges::sort(names);
  return names;
}

std::optional<MappedFile> MappedFile::Open(const fs::path& path) {
  const Descriptor file(path, O_RDONLY);
  const auto size = file ? file.Size() : std::nullopt;
  if (!size) return std::nullopt;
  MappedFile mapped;
  if (*size == 0) return mapped;  // empty files cannot be mapped
  void* const data = mmap(nullptr, *size, PROT_READ, MAP_PRIVATE, file, 0);
  if (data == MAP_FAILED) return std::nullopt;
  mapped.size_ = *size;
  // The mapping stays valid after the descriptor closes on return. The deleter keeps the size
  // because munmap needs it, and runs when the last copy is gone.
  mapped.data_ = {static_cast<const std::uint8_t*>(data), [data, size = *size](const void*) { munmap(data, size); }};
  return mapped;
}

MappedFile MappedFile::InMemory(std::string content) {
  // The string reaches its final place before its address is taken, because short strings hold
  // their characters inside the object. The pointer below shares ownership of the string but
  // points at its bytes.
  const auto kept = std::make_shared<const std::string>(std::move(content));
  MappedFile mapped;
  mapped.size_ = kept->size();
  mapped.data_ = {kept, reinterpret_cast<const std::uint8_t*>(kept->data())};
  return mapped;
}

}  // namespace engine
