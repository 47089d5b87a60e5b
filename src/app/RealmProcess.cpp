#include "app/RealmProcess.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>

#include "engine/files/Files.h"
#include "foundation/Errors.h"

extern char** environ;

namespace corvane {

RealmProcess::RealmProcess(const std::vector<std::string>& options) {
  const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "realm";
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0) throw Error("Cannot create a pipe to the realm");

  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
  std::vector<std::string> words{program, "--content", engine::Files::BuiltInFolder().parent_path() / "bundles"};
  words.insert(words.end(), options.begin(), options.end());
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  const int error = posix_spawn(&process_, program.c_str(), &actions, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&actions);
  close(ends[1]);

  FILE* output = fdopen(ends[0], "r");
  char line[256] = "";
  bool open = false;
  while (error == 0 && !open && std::fgets(line, sizeof line, output)) {
    const std::string_view said(line, std::strcspn(line, "\n"));
    open = said.find('=') == said.npos;  // the last line has no "="
    if (!open) settings_.emplace_back(said);
  }
  std::fclose(output);
  if (!open) throw Error("Cannot start the realm: " + program.string());
}

RealmProcess::~RealmProcess() {
  if (process_ <= 0) return;
  kill(process_, SIGTERM);
  waitpid(process_, nullptr, 0);
}

}  // namespace corvane
