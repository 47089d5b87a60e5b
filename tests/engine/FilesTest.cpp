#include "engine/files/Files.h"

#include <sys/fsuid.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/files/TemporaryFolder.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"

namespace engine {
namespace {

TEST(FilesTest, WritesReadsAppendsListsAndDeletes) {
  const TemporaryFolder folder;
  const std::string data("a\0b", 3);
  Files::Write(folder / "new/folder/b", data);
  Files::Append(folder / "new/folder/a", "1");
  Files::Append(folder / "new/folder/a", "2");
  EXPECT_EQ(Files::Read(folder / "new/folder/b"), data);
  EXPECT_EQ(Files::Read(folder / "new/folder/a"), "12");
  EXPECT_EQ(Files::List(folder / "new/folder"), (std::vector<std::string>{"a", "b"}));
  EXPECT_TRUE(Files::Delete(folder / "new/folder/a"));
  EXPECT_FALSE(Files::Delete(folder / "new/folder/a"));
  EXPECT_EQ(Files::Read(folder / "new/folder/a"), std::nullopt);
  EXPECT_EQ(Files::Read(folder / "new/folder"), std::nullopt);
}

TEST(FilesTest, AFailedWriteKeepsTheOldFile) {
  const TemporaryFolder folder;
  Files::Write(folder / "account", "old");
  // Simulates a disk that is full after 10 bytes.
  rlimit usual{};
  getrlimit(RLIMIT_FSIZE, &usual);
  const rlimit small{10, usual.rlim_max};
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &small);
  EXPECT_THROW(Files::Write(folder / "account", "much longer than before"), corvane::Error);
  setrlimit(RLIMIT_FSIZE, &usual);
  std::signal(SIGXFSZ, handler);
  EXPECT_EQ(Files::Read(folder / "account"), "old");
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.Path()), {}), 1);
}

TEST(FilesTest, WritingToAReadOnlyFolderThrowsAStorageError) {
  const TemporaryFolder folder;
  std::filesystem::permissions(folder.Path(), std::filesystem::perms(0555));
  const int user = setfsuid(65534);  // root may write everywhere
  EXPECT_THROW(Files::Write(folder / "account", "new"), StorageError);
  EXPECT_THROW(Files::Write(folder / "bundles/sky", "new"), StorageError);
  setfsuid(static_cast<uid_t>(user));
  std::filesystem::permissions(folder.Path(), std::filesystem::perms(0700));
}

TEST(FilesTest, ADataFolderThatCannotBeCreatedIsNamed) {
  const TemporaryFolder folder;
  Files::Write(folder / "file", "");
  try {
    Files::SetDataFolder(folder / "file/data");
    FAIL() << "a file cannot hold a folder";
  } catch (const corvane::Error& error) {
    EXPECT_NE(std::string_view(error.what()).find((folder / "file/data").string()), std::string_view::npos);
  }
}

TEST(FilesTest, TwoProgramsCanWriteTheSameFile) {
  const TemporaryFolder folder;
  const auto writesWhole = [&](char letter) {
    for (int i = 0; i < 500; ++i) {
      Files::Write(folder / "preferences", std::string(50'000, letter), Files::Flush::No);
      const std::string read = Files::Read(folder / "preferences").value_or("");
      if (read.size() != 50'000 || read.find_first_not_of(read[0]) != read.npos) return false;
    }
    return true;
  };
  const pid_t other = fork();
  if (other == 0) {
    bool succeeded = false;
    corvane::Logger::Guard([&] { succeeded = writesWhole('b'); });
    _exit(succeeded ? 0 : 1);
  }
  EXPECT_TRUE(writesWhole('a'));
  int status = -1;
  waitpid(other, &status, 0);
  EXPECT_EQ(status, 0);
}

TEST(FilesTest, RefusesNamesOutsideTheFolder) {
  const std::filesystem::path folder = "/data/bundles";
  EXPECT_EQ(Files::Inside(folder, "a/b.bundle"), "/data/bundles/a/b.bundle");
  EXPECT_EQ(Files::Inside(folder, "a/../b"), "/data/bundles/b");
  for (const std::string_view bad : {"", ".", "..", "../b", "a/../../b", "/etc/passwd", "a/..", "a/"})
    EXPECT_THROW(Files::Inside(folder, bad), corvane::ArgumentError) << bad;
  EXPECT_THROW(Files::Inside(folder, std::string_view("b\0c", 3)), corvane::ArgumentError);
}

TEST(FilesTest, MappedBytesOutliveTheFile) {
  const TemporaryFolder folder;
  Files::Write(folder / "bundle", "heroes");
  Files::Write(folder / "empty", "");
  const auto mapped = MappedFile::Open(folder / "bundle");
  Files::Write(folder / "bundle", "");
  Files::Delete(folder / "bundle");
  ASSERT_TRUE(mapped);
  EXPECT_EQ(std::string(mapped->Bytes().begin(), mapped->Bytes().end()), "heroes");
  EXPECT_TRUE(MappedFile::Open(folder / "empty")->Bytes().empty());
  EXPECT_FALSE(MappedFile::Open(folder / "bundle"));
}

}  // namespace
}  // namespace engine
