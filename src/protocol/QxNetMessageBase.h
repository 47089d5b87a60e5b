#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace corvane {

class WireReader;
class WireWriter;
struct MessageClass;

/// Base of all messages and records of the protocol. The classes are generated from `protocol/schema/`. For example,
/// `#include "protocol/login.h"` declares `QxLogin_ConnectMessage` and all other messages about the login.
class QxNetMessageBase {
 public:
  virtual ~QxNetMessageBase() = default;

  /// Returns the description of the class from the schema.
  virtual const MessageClass& GetClass() const = 0;

  /// The type id in the frame. 0 for records, which are only sent inside messages.
  std::uint16_t TypeId() const;
  /// True if all bodies of the class have the same size. Other messages are sent with their length.
  bool IsFixedSize() const;
  /// Returns a name such as "Messages.login.QxLogin_ConnectMessage".
  std::string_view QualifiedName() const;

  void ToBinary(WireWriter& writer) const;
  virtual std::size_t GetBinarySize() const = 0;
  virtual void FromBinary(WireReader& reader) = 0;
  /// Writes the body and returns its end. The caller must provide `GetBinarySize()` bytes, as `ToBinary` does.
  virtual std::uint8_t* WriteBody(std::uint8_t* at) const = 0;

  /// A readable form for logs. Omits secrets.
  std::string ToString() const;
  /// True if the other message has the same class and the same values.
  bool Equals(const QxNetMessageBase& other) const;
  std::int32_t GetHashCode() const;

  friend bool operator==(const QxNetMessageBase& a, const QxNetMessageBase& b) { return a.Equals(b); }

 protected:
  QxNetMessageBase() = default;
  QxNetMessageBase(const QxNetMessageBase&) = default;
  QxNetMessageBase& operator=(const QxNetMessageBase&) = default;
};

/// Creates messages from their type ids.
struct MessageRegistry {
  using Entry = MessageClass;  // see MessageClass.h
  /// The messages that the client and the realm can receive. Null for unknown ids.
  static const Entry* ForClient(std::uint16_t typeId);
  static const Entry* ForRealm(std::uint16_t typeId);
  /// Includes records.
  static std::span<const MessageClass* const> All();
  /// Digest of the schema. Client and server compare it when they connect.
  static std::string_view VersionFingerprint();
};

}  // namespace corvane
