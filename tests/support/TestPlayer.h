/*
 * Sets up a session with a local account and keeps it current for as long as the object lives. The
 * constructor initialises the account, lets the driver run on for a moment and only then publishes
 * the session. Tests reach the account through the dereferencing operators.
 */
#pragma once

#include "account/ClientAccountData.h"
#include "account/LoginAccountData.h"
#include "engine/Driver.h"
#include "foundation/Errors.h"

namespace corvane {

/// A player who is logged in without a server: `const TestPlayer player({.currencies = ...})`. Needs a driver and game
/// data.
class TestPlayer {
 public:
  /// With these features of the account.
  explicit TestPlayer(std::span<const FeatureManager::Maker> features) : TestPlayer({}, features) {}
  explicit TestPlayer(LoginAccountData login = {}, std::span<const FeatureManager::Maker> features = {})
      : session_(std::make_shared<Login>(features)) {
    engine::Run(session_->account.Init(std::move(login)));
    engine::Driver::Current().RunFor(0.1);
    Session::SetCurrent(session_);
  }
  // Clears the current session instead of restoring an earlier one, so the lifetimes of two
  // players should not overlap.
  ~TestPlayer() { Session::SetCurrent(nullptr); }
  TestPlayer(const TestPlayer&) = delete;

  ClientAccountData& operator*() const { return session_->account; }
  ClientAccountData* operator->() const { return &session_->account; }

 private:
  // The account is mutable because LocalPlayer() is const but hands out a reference through which
  // it can be changed.
  struct Login : Session {
    explicit Login(std::span<const FeatureManager::Maker> features) : account(QxGukey::NewRandom(), features) {}
    bool LoggedIn() const override { return true; }
    const GameLaunchData& LaunchData() const override { throw NullError("There was no launch"); }
    ClientAccountData& LocalPlayer() const override { return account; }
    bool HasLocalPlayer() const override { return true; }
    void GiveUpReconnecting() override {}
    void ForceLogout(std::string_view) override {}
    mutable ClientAccountData account;
  };
  const std::shared_ptr<Login> session_;
};

}  // namespace corvane
