#pragma once

#include "protocol/login.h"
#include "realm/Ports.h"
#include "realm/Raw.h"
#include "realm/Realm.h"
#include "realm/game/NewItems.h"

namespace corvane::realm {

inline std::unique_ptr<QxLogin_ConnectStatusResponse> Connect(RawClient& client, std::string_view fingerprint) {
  QxLogin_ConnectMessage connect;
  connect.connectData = "0|android|" + std::string(fingerprint) + "|1";
  return client.Ask<QxLogin_ConnectStatusResponse>(connect);
}

/// Logs in as if the launch service had admitted the device.
inline std::unique_ptr<QxServerResponse> LogIn(Realm& realm, RawClient& client, const std::string& token,
                                               const std::string& device) {
  QxLogin_LoginPlayerRequest login;
  login.userName = realm.WithPlayers([&device](Players& players) {
    players.OfDevice(device).accessToken = "token";
    return players.OfDevice(device).id.ToString();
  });
  login.accessToken = token;
  login.clientInfo.emplace_back();
  return client.Ask(login);
}

/// A logged-in player on that device.
inline RawClient PlayerAt(Realm& realm, const std::string& device) {
  RawClient client(realm.Address(), GamePort);
  Connect(client, MessageRegistry::VersionFingerprint());
  EXPECT_TRUE(LogIn(realm, client, "token", device)->success);
  return client;
}

/// A realm for clients without a game around them.
class RealmTest : public testing::Test {
 protected:
  explicit RealmTest(const Realm::Options& options = {}) : realm(options) {}

  std::unique_ptr<QxServerResponse> LogIn(RawClient& client, const std::string& token = "token") {
    return realm::LogIn(realm, client, token, "device");
  }
  RawClient Player(const std::string& device = "device") { return PlayerAt(realm, device); }

  Realm realm;
};

}  // namespace corvane::realm
