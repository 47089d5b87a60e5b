#include "session/Session.h"

#include "foundation/Errors.h"
#include "foundation/Logger.h"

namespace corvane {
namespace {

class Nobody final : public Session {
  bool LoggedIn() const override { return false; }
  const GameLaunchData& LaunchData() const override { throw NullError("There was no game launch yet."); }
  ClientAccountData& LocalPlayer() const override { throw NullError("Nobody is logged in."); }
  void GiveUpReconnecting() override {}
  void ForceLogout(std::string_view reason) override {
    Logger::Warning("Nobody is logged in who could be logged out", Logger::LocalOnly,
                    {{"reason", std::string(reason)}});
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
