/*
 * Checks the binary form, text, hash and equality of protocol messages. The broad tests loop over
 * the registry, so a newly registered class is covered without a change here; Filled gives it
 * content and Encoded turns it into bytes. The other tests pin exact values for chosen classes.
 * Reading reports errors through the WireReader, not through exceptions, so its state has to be
 * checked after FromBinary.
 */
#include "protocol/Filled.h"
#include "protocol/Wire.h"
#include "protocol/account.h"
#include "protocol/base.h"
#include "protocol/item.h"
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

std::unique_ptr<QxNetMessageBase> Filled(const MessageClass& type, std::uint32_t seed) {
  auto message = type.make();
  Filler(seed).Fill(*message);
  return message;
}

TEST(Messages, EveryClassStaysTheSame) {
  for (const MessageClass* type : MessageRegistry::All()) {
    SCOPED_TRACE(type->qualifiedName);
    const auto message = Filled(*type, type->typeId);
    const Bytes bytes = Encoded(*message);
    EXPECT_EQ(bytes.size(), message->GetBinarySize());
    EXPECT_TRUE(!type->fixedSize || bytes.size() == type->size);
    // For classes without a fixed size, size is what a message with default values takes.
    EXPECT_EQ(type->make()->GetBinarySize(), type->size);

    const auto copy = Filled(*type, type->typeId + 1);  // filled with other values, none of which may remain
    WireReader reader(bytes);
    copy->FromBinary(reader);
    EXPECT_FALSE(reader.Failed()) << reader.FailedField();
    // Bytes left over would mean that reading and writing disagree about the layout, even if the
    // values match.
    EXPECT_EQ(reader.Left(), 0);
    EXPECT_EQ(*copy, *message);
    EXPECT_EQ(copy->GetHashCode(), message->GetHashCode());
    EXPECT_EQ(copy->ToString(), message->ToString());
    EXPECT_EQ(Encoded(*copy), bytes);
    const auto fresh = type->make();
    // A filled message may still equal a fresh one, for instance if its class has no fields. Hence
    // equality is compared with that of the bytes instead of being ruled out.
    EXPECT_EQ(*fresh == *message, Encoded(*fresh) == bytes);
  }
}

TEST(Messages, TruncatedMessagesFailAndNameTheField) {
  for (const MessageClass* type : MessageRegistry::All()) {
    SCOPED_TRACE(type->qualifiedName);
    const Bytes bytes = Encoded(*Filled(*type, 5));
    // Cuts up to 64 bytes are tried one by one. From there the step grows, to 2 at 64 and 3 at
    // 128, which keeps long messages quick.
    for (std::size_t length = 0; length < bytes.size(); length += 1 + length / 64) {
      const Bytes part(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(length));
      WireReader reader(part);
      type->make()->FromBinary(reader);
      ASSERT_TRUE(reader.Failed()) << "cut to " << length << " of " << bytes.size();
    }
  }

  QxLogin_ConnectStatusResponse response;
  response.statusString = "full";
  const Bytes bytes = Encoded(response);
  // Each pair holds the number of bytes kept and the first field that is then incomplete. With 3
  // bytes requestId is cut short; with 4 it is whole and statusCode is missing. The ports are
  // counted from the end, because they follow a text of variable length.
  for (const auto& [left, field] :
       std::initializer_list<std::pair<std::size_t, std::string_view>>{{0, "success"},
                                                                       {3, "requestId"},
                                                                       {4, "statusCode"},
                                                                       {8, "statusString"},
                                                                       {bytes.size() - 8, "serverTcpPort"},
                                                                       {bytes.size() - 1, "serverUdpPort"}}) {
    const Bytes part(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(left));
    WireReader reader(part);
    QxLogin_ConnectStatusResponse().FromBinary(reader);
    ASSERT_TRUE(reader.Failed());
    EXPECT_EQ(reader.FailedField(), field) << left;
  }
}

TEST(Messages, RegistriesContainWhatTheirSideReceives) {
  std::size_t client = 0;
  // The counter is an int, because a 16-bit one would wrap to 0 after 0xFFFF and the loop would
  // never end.
  for (int id = 0; id <= 0xFFFF; ++id)
    if (const auto* type = MessageRegistry::ForClient(static_cast<std::uint16_t>(id))) {
      EXPECT_EQ(type->typeId, id);
      ++client;
    }
  // Has to be adjusted whenever a message for the client is added or removed.
  EXPECT_EQ(client, 445u);

  // An empty name means that this side does not know the id. 62525 is known to both sides and 1 to
  // neither.
  struct {
    int id;
    std::string_view client, realm;
  } const cases[] = {
      {3, "", "login.QxLogin_ConnectMessage"},
      {4, "login.QxLogin_ConnectStatusMessage", ""},
      {6280, "", "base.QxServerRequest"},
      {48679, "base.QxServerResponse", ""},
      {62525, "multiplayer.QxMultiplayer_RoomStatusRequest", "multiplayer.QxMultiplayer_RoomStatusRequest"},
      {1, "", ""}};
  // Drops the first nine characters of the qualified name. A shorter name would make substr throw.
  const auto name = [](const MessageClass* type) { return type ? type->qualifiedName.substr(9) : std::string_view(); };
  for (const auto& c : cases) {
    EXPECT_EQ(name(MessageRegistry::ForClient(static_cast<std::uint16_t>(c.id))), c.client);
    EXPECT_EQ(name(MessageRegistry::ForRealm(static_cast<std::uint16_t>(c.id))), c.realm);
  }

  EXPECT_EQ(QxLogin_ConnectMessage::Class.answer, &QxLogin_ConnectStatusResponse::Class);
  EXPECT_EQ(MessageRegistry::VersionFingerprint().size(), 32u);
}

TEST(Messages, TextAndHashFollowTheDeclaredOrder) {
  QxServerRequest request;
  request.requestId = 7;
  QxServerResponse response;
  response.success = true;
  response.requestId = 513;
  response.failReasonStr = "no";
  QxLogin_ClientReadyRequest ready;
  ready.requestId = 7;
  QxTextProperty text;
  text.key = "a";
  text.value = "bc";
  QxItem_InventoryItem item;
  item.type = QxItem_InventoryType::Hero;
  QxItem_InventoryItem unknown;
  // No name belongs to 200, so the text must show the number itself.
  unknown.type = static_cast<QxItem_InventoryType>(200);
  QxListProperty list;
  list.values = {1, -2};
  QxLogin_LoginPlayerRequest login;
  // Set so that the comparison below shows that the token stays out of the text.
  login.accessToken = "hunter2";

  const std::string none(32, '0');
  // Inherited fields come first, in braces of their own and with no space after them. An empty
  // class body still leaves its outer braces, as with ready.
  const std::pair<const QxNetMessageBase*, std::string> cases[] = {
      {&request, "{ requestId = 7; }"},
      {&response, "{ requestId = 513; success = True; failReasonStr = \"no\"; }"},
      {&ready, "{ { requestId = 7; }}"},
      {&text, "{ key = \"a\"; value = \"bc\"; }"},
      {&item, "{ type = Hero; uniqueID = " + none + "; quantity = 0; }"},
      {&unknown, "{ type = 200; uniqueID = " + none + "; quantity = 0; }"},
      {&list, "{ key = \"\"; values = [1, -2]; }"},
      {&login, "{ { requestId = 0; }network = \"\"; userName = \"\"; abandonedKesPlayerGukey = " + none +
                   "; clientInfo = []; }"}};
  for (const auto& [message, expected] : cases) EXPECT_EQ(message->ToString(), expected);

  EXPECT_EQ(QxLogin_HangUpMessage().ToString(), "{ }");
  // 17 is the hash before any field is added.
  EXPECT_EQ(QxLogin_HangUpMessage().GetHashCode(), 17);
  // 391 is 17 * 23, and adding the requestId of 7 gives 398.
  EXPECT_EQ(request.GetHashCode(), 391 + 7);
}

TEST(Messages, AreEqualIfClassAndContentMatch) {
  QxFloatProperty a, b;
  // NaN does not equal itself as a float, yet messages that hold it must be equal and have the
  // same hash.
  a.value = b.value = std::numeric_limits<float>::quiet_NaN();
  EXPECT_EQ(a, b);
  EXPECT_EQ(a.GetHashCode(), b.GetHashCode());
  b.key = "speed";
  EXPECT_FALSE(a == b);
  // The cast selects the comparison of the base class, which must tell the classes apart before it
  // looks at any fields.
  EXPECT_FALSE(static_cast<const QxNetMessageBase&>(QxLogin_HangUpMessage()) == QxServerRequest());
}

TEST(Messages, RandomBytesNeitherCrashNorFillMemory) {
  // The fixed seed makes a failure repeatable.
  std::mt19937 random(1);
  for (const MessageClass* type : MessageRegistry::All())
    for (int i = 0; i < 20; ++i) {
      Bytes bytes(random() % 300);
      // Three of four bytes are between 0 and 3. Read as lengths, such small values often fit the
      // remaining input, so reading gets further than with evenly spread bytes.
      for (std::uint8_t& byte : bytes) byte = static_cast<std::uint8_t>(random() % 4 ? random() % 4 : random());
      const auto message = type->make();
      WireReader reader(bytes);
      // Both success and failure are fine here. What counts is that reading returns and that no
      // field grows too long.
      message->FromBinary(reader);
      std::size_t longest = 0;
      VisitFields(std::as_const(*message), [&](const MessageField&, const auto& value) {
        if constexpr (requires { value.size(); }) longest = std::max(longest, value.size());
      });
      // The replacement character takes three bytes in UTF-8, so 10 invalid bytes may become a
      // text of 30. A list that trusted a huge length from the input would exceed this limit.
      EXPECT_LE(longest, bytes.size() * 3) << "an invalid byte in a text becomes three";
    }
}

}  // namespace
}  // namespace corvane
