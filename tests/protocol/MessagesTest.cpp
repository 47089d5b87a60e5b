#include "protocol/MessageClass.h"
#include "protocol/Wire.h"
#include "protocol/base.h"
#include "protocol/login.h"

namespace corvane {
namespace {

using Bytes = std::vector<std::uint8_t>;

Bytes Encoded(const QxNetMessageBase& message) {
  Bytes bytes;
  WireWriter writer(bytes);
  message.ToBinary(writer);
  return bytes;
}

TEST(Messages, HeadersAndRecordsHaveTheirBytes) {
  QxServerResponse response;
  response.success = true;
  response.requestId = 513;
  EXPECT_EQ(Encoded(response), (Bytes{1, 0, 2, 1}));
  EXPECT_EQ(response.ToString(), "{ requestId = 513; success = True; failReasonStr = \"\"; }");

  QxTextProperty text;
  text.key = "a";
  text.value = "bc";
  EXPECT_EQ(Encoded(text), (Bytes{2, 'b', 'c', 1, 'a'}));
  EXPECT_EQ(Encoded(QxNullable()), Bytes{1});
}

TEST(Messages, SecretsStayOutOfTexts) {
  QxLogin_LoginPlayerRequest login;
  login.accessToken = "hunter2";
  EXPECT_EQ(login.ToString().find("hunter2"), std::string::npos);
}

TEST(Messages, RegistriesKnowTheirSides) {
  ASSERT_NE(MessageRegistry::ForClient(4), nullptr);
  EXPECT_EQ(MessageRegistry::ForClient(4)->make()->QualifiedName(), "Messages.login.QxLogin_ConnectStatusMessage");
  EXPECT_EQ(MessageRegistry::ForClient(3), nullptr);
  EXPECT_NE(MessageRegistry::ForRealm(3), nullptr);
}

}  // namespace
}  // namespace corvane
