#include "app/DeviceIdentity.h"

#include <filesystem>

#include "engine/files/FileLock.h"
#include "engine/files/Files.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "foundation/QxGukey.h"

namespace corvane {

using engine::Files;

std::string GetOrCreateUniqueIdentity() {
  // Two programs that start for the first time must not create two players.
  const engine::FileLock alone(Files::DataFolder());
  const std::filesystem::path file = Files::DataFolder() / "resource0812.pi";
  const std::optional<std::string> kept = Files::Read(file);
  if (!kept && std::filesystem::exists(file)) throw Error("Cannot read the identity of this device");
  if (kept && QxGukey::IsGukey(*kept)) {
    std::error_code unimportant;  // older versions created it with more permissions
    std::filesystem::permissions(file, std::filesystem::perms(0600), unimportant);
    return *kept;
  }

  if (kept && !kept->empty()) {
    // Keeps the file, because it may still help to find the player.
    Files::WriteSecret(file.string() + ".rejected", *kept);
    Logger::Error("user tried to login with an invalid gukey", Logger::LocalAndRemote,
                  {{"length", std::to_string(kept->size())}});
  }
  const std::string identity = QxGukey::NewRandom().ToString();
  Files::WriteSecret(file, identity);
  return identity;
}

}  // namespace corvane
