#pragma once

#include <string>

#include "engine/Routine.h"
#include "foundation/EventManager.h"
#include "foundation/Services.h"
#include "foundation/Tracked.h"

namespace corvane {

/// Lets an account follow its player to a new phone: the identity by which the platform service knows it is kept in a
/// saved game of the player's own. Who has that identity can play as this player, so it belongs in no log.
class KestoGPGServices final : public IService, public Tracked {
 public:
  static constexpr const char* SAVED_GAME_NAME = "Corvane";

  KestoGPGServices();
  static KestoGPGServices& Instance() { return Services::Get<KestoGPGServices>(); }

  /// Whether this device has such a service at all.
  static bool IsAvailable();
  bool IsAuthenticated() const;
  /// Empty until it was read, and again after signing out.
  const std::string& GetSavedNetworkID() const { return savedNetworkID_; }

  /// Every caller gets an answer, in time. A silent login shows nothing, and is for who signed in earlier.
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
