#include "protocol/account.h"
#include "realm/RealmTest.h"

namespace corvane::realm {
namespace {

class RecoveryTest : public RealmTest {
 protected:
  auto Register(const char* device, const char* email) {
    RawClient client = Player(device);
    QxAccount_RegisterEmailRequest ask;
    ask.email = email;
    return client.Ask<QxAccount_RegisterEmailResponse>(ask);
  }
  /// Returns the account that the device has afterwards.
  QxGukey Recover(const char* device, const char* email) {
    RawClient client = Player(device);
    QxAccount_RecoverAccountRequest ask;
    ask.email = email;
    ask.code = "1234";
    ask.networkId = device;
    EXPECT_TRUE(client.Ask(ask)->success);
    return IDOf(device);
  }
  QxGukey IDOf(const char* device) {
    return realm.WithPlayers([&](Players& players) { return players.OfDevice(device).id; });
  }
};

TEST_F(RecoveryTest, AnAddressBelongsToOneAccount) {
  ASSERT_TRUE(Register("first", "cassa@lamps.example")->success);
  EXPECT_TRUE(Register("first", "cassa@lamps.example")->success) << "the answer may have been lost";
  const auto refused = Register("second", "Cassa@Lamps.example");
  EXPECT_FALSE(refused->success);
  EXPECT_EQ(refused->errorCode, "taken");
  const QxGukey first = IDOf("first");
  EXPECT_EQ(Recover("another", "CASSA@lamps.example"), first);
}

TEST_F(RecoveryTest, FindsBothAccountsThatShareAnAddressSinceEarlierVersions) {
  const std::set accounts{IDOf("first").ToString(), IDOf("second").ToString()};
  realm.WithPlayers([](Players& players) {
    for (const char* device : {"first", "second"}) players.OfDevice(device).email = "cassa@lamps.example";
  });
  const std::string found = Recover("another", "cassa@lamps.example").ToString(),
                    next = Recover("another", "cassa@lamps.example").ToString();
  EXPECT_EQ((std::set{found, next}), accounts);
}

}  // namespace
}  // namespace corvane::realm
