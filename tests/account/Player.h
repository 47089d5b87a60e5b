#pragma once

#include <gtest/gtest.h>

#include "account/ClientAccountData.h"
#include "account/LoginAccountData.h"
#include "content/GameContent.h"
#include "engine/Driver.h"
#include "foundation/LocalizationService.h"
#include "net/ClientTime.h"
#include "net/CommsManager.h"
#include "support/LogLines.h"
#include "support/SmallGameData.h"

namespace corvane {

/// The key that ends with that number.
constexpr QxGukey Key(std::uint64_t number) { return {0, number}; }

/// A logged-in player whose account is filled by the test. Texts equal their keys, and it is noon.
class PlayerTest : public testing::Test {
 protected:
  PlayerTest() {
    Services::Set(std::make_shared<LocalizationService>()).SetLocalizationFallback([](std::string_view key) {
      return std::string(key);
    });
    UseContent();
    ClientTime::Set(noon);
    session->account = std::make_unique<ClientAccountData>(Key(1), features);
    Session::SetCurrent(session);
  }
  ~PlayerTest() override {
    Session::SetCurrent(nullptr);
    session->account = nullptr;
    GameData::SetCurrent(nullptr);
    Services::DeleteAll();
  }

  ClientAccountData& account() { return *session->account; }
  /// Receives a message that the server sends unasked.
  static void Push(const QxNetMessageBase& message) { CommsManager::Instance().ReceiveForwardedServerMessage(message); }
  /// Fills the account with the login's data and lets it follow the server.
  void LogIn(LoginAccountData login) {
    engine::Run(account().Init(std::move(login)));
    for (int i = 0; i < 30; ++i) driver.Step();  // not RunFor, which would wait for answers that only the test can give
    account().LocalPlayerDidLogin();
  }

  /// Uses all packed tables.
  static void UseContent() { GameData::SetCurrent({std::shared_ptr<void>(), &GameContent::Data()}); }

  /// The key of a collectible hero with that element.
  static std::string HeroOf(ElementType element) {
    for (const auto& [key, hero] : GameContent::Data().heroData)
      if (hero.element == element && hero.isCollectible) return key;
    throw KeyError("The content has no such hero");
  }
  static QxItem_HeroItem Hero(std::uint64_t id, ElementType element = ElementType::Fire) {
    QxItem_HeroItem hero;
    hero.type = QxItem_InventoryType::Hero;
    hero.uniqueID = Key(id);
    hero.heroKey = HeroOf(element);
    hero.stars = 5;
    return hero;
  }

  struct SomeSession final : Session {
    bool LoggedIn() const override { return true; }
    const GameLaunchData& LaunchData() const override { throw NullError("none"); }
    ClientAccountData& LocalPlayer() const override { return *account; }
    bool HasLocalPlayer() const override { return account != nullptr; }
    void GiveUpReconnecting() override {}
    void ForceLogout(std::string_view) override {}
    std::unique_ptr<ClientAccountData> account;
  };

  const DateTime noon = DateTime::FromDate(2030, 1, 1, 12);
  const LogLines log;
  engine::Driver driver{{.offScreen = true}};
  std::vector<FeatureManager::Maker> features;
  const std::shared_ptr<SomeSession> session = std::make_shared<SomeSession>();
};

}  // namespace corvane
