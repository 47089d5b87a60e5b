/*
 * Connects the game with the player service of the device: sign-in, saved game and achievements. A
 * sign-in runs as two routines that share one answer: Hand passes on the result of SignIn, and
 * GiveUp sets false when time is up. SignIn also reads the saved game and keeps its identity in
 * savedNetworkID_, which GPGSignOut clears.
 */
#include "services/KestoGPGServices.h"

#include "engine/device/PlayerServices.h"
#include "features/quests/events.h"
#include "foundation/Logger.h"
#include "foundation/QxGukey.h"
#include "session/Session.h"
#include "ui/screens/BasicDialogController.h"
#include "ui/screens/CorvaneDialogPresenter.h"

namespace corvane {
namespace {

using engine::PlayerServices;

engine::Routine Hand(engine::RoutineOf<bool> work, engine::Answer<bool> answer) {
  const bool success = co_await work;
  // Whichever of Hand and GiveUp comes second must leave the answer alone.
  if (!answer.IsSet()) answer.Set(success);
}

engine::Routine GiveUp(double seconds, engine::Answer<bool> answer) {
  co_await engine::RealSeconds(seconds);
  if (!answer.IsSet()) answer.Set(false);
}

void Link() {
  // Stores the identity under the name from which SignIn reads it on another device.
  PlayerServices::Current()->WriteSavedGame(KestoGPGServices::SAVED_GAME_NAME, Session::Current().NetworkID(),
                                            [](bool success) {
                                              if (success)
                                                Logger::Log("The account is linked");
                                              else
                                                Logger::Warning("Cannot link the account");
                                            });
}

}  // namespace

KestoGPGServices::KestoGPGServices()
    : achievements_(EventManager::Listen<AchievementEvent>(
          [this](const AchievementEvent& event) { ReportAchievementProgress(event.achievementID, 100); })) {}

bool KestoGPGServices::IsAvailable() { return PlayerServices::Current() != nullptr; }
bool KestoGPGServices::IsAuthenticated() const { return IsAvailable() && PlayerServices::Current()->IsSignedIn(); }

engine::Answer<bool> KestoGPGServices::GPGSignInAndLoadNetworkID(bool silentLogin) {
  engine::Answer<bool> answer;
  engine::Run(Hand(SignIn(silentLogin), answer), this);
  // Entering a password takes longer than a login should wait.
  if (!answer.IsSet()) engine::Run(GiveUp(silentLogin ? 5 : 120, answer), this);
  return answer;
}

engine::RoutineOf<bool> KestoGPGServices::SignIn(bool silentLogin) {
  PlayerServices* services = PlayerServices::Current();
  // PlayerServices::Current() is null on devices without a player service.
  if (!services) co_return false;
  engine::Answer<bool> signedIn;
  services->SignIn(silentLogin, [signedIn](bool success) mutable { signedIn.Set(success); });
  const bool success = co_await signedIn.Arrived();
  Logger::Log(success ? "The player is signed in" : "The player is not signed in");
  if (!success) co_return false;

  // No value means that reading failed, an empty text that nothing is saved yet. Only the first
  // makes the sign-in fail.
  engine::Answer<std::optional<std::string>> read;
  services->ReadSavedGame(SAVED_GAME_NAME, [read](const std::optional<std::string>& data) mutable { read.Set(data); });
  const std::optional<std::string> saved = co_await read.Arrived();
  if (!saved) {
    Logger::Warning("Cannot read the saved game");
    co_return false;
  }
  if (QxGukey::IsGukey(*saved)) {
    savedNetworkID_ = *saved;
  } else if (!saved->empty()) {
    // Logs just the length, because the content could be a damaged identity. An identity loaded
    // earlier stays in place.
    Logger::Warning("The saved game contains no identity", Logger::LocalAndRemote,
                    {{"length", std::to_string(saved->size())}});
  } else if (savedNetworkID_.empty()) {
    // Nothing is saved yet, so this session's identity is used. Setting it also keeps the offer
    // from appearing again at the next sign-in, until GPGSignOut clears it.
    savedNetworkID_ = Session::Current().NetworkID();
    if (Session::Current().HasLocalPlayer()) OfferToLink();
  }
  co_return true;
}

// Nothing is written to the saved game unless the player confirms.
void KestoGPGServices::OfferToLink() {
  CorvaneDialogPresenter::PresentDefaultSystemDialog({.title = "GPG_title_signIn",
                                                      .message = "GPG_link_account_message",
                                                      .onConfirmed = Link,
                                                      .showsCancelButton = true});
}

void KestoGPGServices::GPGSignOut() {
  if (!IsAuthenticated()) return Logger::Warning("Cannot sign out: nobody is signed in");
  PlayerServices::Current()->SignOut();
  savedNetworkID_.clear();
}

void KestoGPGServices::ReportAchievementProgress(const std::string& achievementID, float progress) {
  // IsAuthenticated also rules out a null service, so it must come before the call.
  if (!achievementID.empty() && IsAuthenticated()) PlayerServices::Current()->ReportProgress(achievementID, progress);
}

// Deletes only the saved copy; savedNetworkID_ keeps its value.
void KestoGPGServices::DeleteGameData() {
  if (!IsAuthenticated()) return;
  PlayerServices::Current()->DeleteSavedGame(SAVED_GAME_NAME, [](bool success) {
    Logger::Log(success ? "The saved game is deleted" : "Cannot delete the saved game");
  });
}

}  // namespace corvane
