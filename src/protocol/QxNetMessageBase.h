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

/// Base of every message and record of the protocol. The classes are generated from `protocol/schema/`:
/// `#include "protocol/login.h"` gives `QxLogin_ConnectMessage` and the rest of that domain.
class QxNetMessageBase {
 public:
  virtual ~QxNetMessageBase() = default;

  /// What the schema says of the class: its names, its fields, what answers it.
  virtual const MessageClass& GetClass() const = 0;

  /// The id on the wire; 0 for records, which never travel alone.
  std::uint16_t TypeId() const;
  /// Whether every body of the class has the same size; only the others are sent with their length.
  bool IsFixedSize() const;
  /// "Messages.login.QxLogin_ConnectMessage"
  std::string_view QualifiedName() const;

  void ToBinary(WireWriter& writer) const;
  virtual std::size_t GetBinarySize() const = 0;
  virtual void FromBinary(WireReader& reader) = 0;
  /// Writes the body, exactly `GetBinarySize()` bytes, and returns where it ends. `ToBinary` makes the room.
  virtual std::uint8_t* WriteBody(std::uint8_t* at) const = 0;

  /// For people. Secrets are left out.
  std::string ToString() const;
  /// Whether the other one is of this class and holds the same.
  bool Equals(const QxNetMessageBase& other) const;
  std::int32_t GetHashCode() const;

  friend bool operator==(const QxNetMessageBase& a, const QxNetMessageBase& b) { return a.Equals(b); }

 protected:
  QxNetMessageBase() = default;
  QxNetMessageBase(const QxNetMessageBase&) = default;
  QxNetMessageBase& operator=(const QxNetMessageBase&) = default;
};

/// Makes the messages of one side by their ids.
struct MessageRegistry {
  using Entry = MessageClass;  // `make()`, `fixedSize`, `size`: see MessageClass.h
  /// What the client may receive, and what the realm may. Null for an unknown id.
  static const Entry* ForClient(std::uint16_t typeId);
  static const Entry* ForRealm(std::uint16_t typeId);
  /// Every class, records too.
  static std::span<const MessageClass* const> All();
  /// Any class by its qualified name; null for an unknown one.
  static const MessageClass* Find(std::string_view qualifiedName);
  static std::unique_ptr<QxNetMessageBase> MakeByName(std::string_view qualifiedName);
  /// Digest of the schema: client and server compare it when they meet.
  static std::string_view VersionFingerprint();
};

}  // namespace corvane
