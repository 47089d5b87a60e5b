#include "session/Session.h"

#include "foundation/Errors.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

class Nobody final : public Session {
  bool LoggedIn() const override { return false; }
  const GameLaunchData& LaunchData() const override { throw NullError("No game launch data has arrived yet."); }
  ClientAccountData& LocalPlayer() const override { throw NullError("No player is logged in."); }
  void GiveUpReconnecting() override {}
  void ForceLogout(std::string_view reason) override {
    Logger::Warning("Cannot log out: no player is logged in", Logger::LocalOnly, {{"reason", std::string(reason)}});
  }
};

std::shared_ptr<Session>& Shared() {
  static std::shared_ptr<Session> session = std::make_shared<Nobody>();
  return session;
}

}  // namespace

Session& Session::Current() { return *Shared(); }
void Session::SetCurrent(std::shared_ptr<Session> session) {
  Shared() = session ? std::move(session) : std::make_shared<Nobody>();
}

}  // namespace corvane
