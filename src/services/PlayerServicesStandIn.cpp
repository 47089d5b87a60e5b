/*
 * Imitates player services with a preference for the sign-in and a folder for saved games. Each
 * `whenDone` runs before its method returns, so callers must be ready for the result during the
 * call.
 */
#include "services/PlayerServicesStandIn.h"

#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

using engine::Files;
using engine::Preferences;

constexpr const char* signedIn = "player_services_signed_in";

}  // namespace

void PlayerServicesStandIn::SignIn(bool silently, std::function<void(bool success)> whenDone) {
  // An open sign-in succeeds at once. A silent one needs the key that an earlier sign-in left and
  // `SignOut` deletes.
  isSignedIn_ = !silently || Preferences::Has(signedIn);
  if (isSignedIn_) Preferences::SetInt(signedIn, 1);
  whenDone(isSignedIn_);
}

void PlayerServicesStandIn::SignOut() {
  isSignedIn_ = false;
  Preferences::Delete(signedIn);
}

void PlayerServicesStandIn::ReadSavedGame(const std::string& name,
                                          std::function<void(const std::optional<std::string>& data)> whenDone) {
  const std::filesystem::path file = folder_ / name;
  // A missing file gives an empty text and not `nullopt`, so a new player has an empty saved game.
  whenDone(std::filesystem::exists(file) ? Files::Read(file) : std::string());
}

void PlayerServicesStandIn::WriteSavedGame(const std::string& name, const std::string& data,
                                           std::function<void(bool success)> whenDone) {
  whenDone(Logger::Guard([&] { Files::WriteSecret(folder_ / name, data); }));
}

void PlayerServicesStandIn::DeleteSavedGame(const std::string& name, std::function<void(bool success)> whenDone) {
  whenDone(Files::Delete(folder_ / name));
}

void PlayerServicesStandIn::ReportProgress(const std::string& achievementID, float progress) {
  Logger::Log("Achievement " + achievementID + ": " + std::to_string(progress) + " percent");
}

}  // namespace corvane
