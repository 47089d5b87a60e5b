#pragma once

#include "account/ClientAccountData.h"
#include "account/LoginAccountData.h"
#include "engine/Driver.h"
#include "foundation/Errors.h"

namespace corvane {

/// Somebody who is logged in, without a server: `const TestPlayer player({.currencies = ...})`. Needs a driver and game
/// data.
class TestPlayer {
 public:
  explicit TestPlayer(LoginAccountData login = {}) : session_(std::make_shared<Login>()) {
    engine::Run(session_->account.Init(std::move(login)));
    engine::Driver::Current().RunFor(0.1);
    Session::SetCurrent(session_);
  }
  ~TestPlayer() { Session::SetCurrent(nullptr); }
  TestPlayer(const TestPlayer&) = delete;

  ClientAccountData& operator*() const { return session_->account; }
  ClientAccountData* operator->() const { return &session_->account; }

 private:
  struct Login : Session {
    bool LoggedIn() const override { return true; }
    const GameLaunchData& LaunchData() const override { throw NullError("There was no launch"); }
    ClientAccountData& LocalPlayer() const override { return account; }
    bool HasLocalPlayer() const override { return true; }
    void GiveUpReconnecting() override {}
    void ForceLogout(std::string_view) override {}
    mutable ClientAccountData account{QxGukey::NewRandom()};
  };
  const std::shared_ptr<Login> session_;
};

}  // namespace corvane
