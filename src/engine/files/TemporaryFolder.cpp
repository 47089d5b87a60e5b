/*
 * Creates the folder with mkdtemp, which puts the unique name into the string itself, and ignores
 * errors on deletion, because a destructor must not throw.
 */
#include "engine/files/TemporaryFolder.h"

#include <cstdlib>

#include "foundation/Errors.h"

namespace engine {

TemporaryFolder::TemporaryFolder() {
  std::string name = (std::filesystem::temp_directory_path() / "corvane-XXXXXX").string();
  if (!mkdtemp(name.data())) throw corvane::Error("Cannot create a temporary folder");
  path_ = std::move(name);
}

TemporaryFolder::~TemporaryFolder() {
  std::error_code error;
  std::filesystem::remove_all(path_, error);
}

}  // namespace engine
