#pragma once

#include <string>

#include "engine/Routine.h"
#include "foundation/EventManager.h"
#include "foundation/Services.h"
#include "foundation/Tracked.h"

namespace corvane {

/// Lets an account follow its player to a new phone. A saved game in the player's cloud contains the identity for the
/// platform service. Anybody who has it can play as this player, so it must not be logged.
class KestoGPGServices final : public IService, public Tracked {
 public:
  static constexpr const char* SAVED_GAME_NAME = "Corvane";

  KestoGPGServices();
  static KestoGPGServices& Instance() { return Services::Get<KestoGPGServices>(); }

  /// False if this device has no player service.
  static bool IsAvailable();
  bool IsAuthenticated() const;
  /// Empty before it was loaded and after signing out.
  const std::string& GetSavedNetworkID() const { return savedNetworkID_; }

  /// Always answers within a time limit. A silent login shows no dialog and only works if the player has signed in
  /// before.
  engine::Answer<bool> GPGSignInAndLoadNetworkID(bool silentLogin);
  void GPGSignOut();
  void ReportAchievementProgress(const std::string& achievementID, float progress);
  void DeleteGameData();

 private:
  engine::RoutineOf<bool> SignIn(bool silentLogin);
  void OfferToLink();

  std::string savedNetworkID_;
  Subscription achievements_;
};

}  // namespace corvane
