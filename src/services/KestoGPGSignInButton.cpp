/*
 * Shows either the sign-in or the sign-out button, depending on the state of KestoGPGServices, and
 * handles the clicks of both.
 */
#include "services/KestoGPGSignInButton.h"

#include "engine/Binding.h"
#include "engine/ui/Button.h"
#include "services/KestoGPGServices.h"
#include "session/Session.h"

namespace corvane {

void KestoGPGSignInButton::Bind(engine::Binding& bind) {
  bind("signInButton", signInButton);
  bind("signOutButton", signOutButton);
  bind.Action("OnClick", [this] { OnClick(); });
}

void KestoGPGSignInButton::Refresh() {
  const bool isSignedIn = KestoGPGServices::Instance().IsAuthenticated();
  signInButton->Object().SetActive(!isSignedIn);
  signInButton->SetInteractable(true);
  signOutButton->Object().SetActive(isSignedIn);
}

void KestoGPGSignInButton::OnClick() {
  if (KestoGPGServices::Instance().IsAuthenticated()) {
    KestoGPGServices::Instance().GPGSignOut();
    Refresh();
  } else {
    Run(SignIn());
  }
}

engine::Routine KestoGPGSignInButton::SignIn() {
  // Prevents a second sign-in during the wait. Refresh enables the button again, also after a
  // failure.
  signInButton->SetInteractable(false);
  const std::string earlier = Session::Current().NetworkID();
  const auto answer = KestoGPGServices::Instance().GPGSignInAndLoadNetworkID(false);
  const bool success = co_await answer.Arrived();
  Refresh();
  const std::string& saved = KestoGPGServices::Instance().GetSavedNetworkID();
  // Logs out only if the saved game names another identity. If it was empty, the service may have
  // taken over this session's own, which equals earlier, and the player stays logged in.
  if (success && !saved.empty() && saved != earlier && Session::Current().HasLocalPlayer())
    Session::Current().ForceLogout("signed in as another player");
}

}  // namespace corvane
