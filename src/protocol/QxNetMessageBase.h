#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace corvane {

class WireReader;
class WireWriter;

/// Base of every message and record of the protocol. The classes are generated from `protocol/schema/`:
/// `#include "protocol/login.h"` gives `QxLogin_ConnectMessage` and the rest of that domain.
class QxNetMessageBase {
 public:
  virtual ~QxNetMessageBase() = default;

  /// The id on the wire; 0 for records, which never travel alone.
  virtual std::uint16_t TypeId() const = 0;
  /// Whether every body of the class has the same size; only the others are sent with their length.
  virtual bool IsFixedSize() const = 0;
  virtual std::size_t GetBinarySize() const = 0;
  virtual void ToBinary(WireWriter& writer) const = 0;
  virtual void FromBinary(WireReader& reader) = 0;

  /// "Messages.login.QxLogin_ConnectMessage"
  virtual std::string_view QualifiedName() const = 0;
  /// For people. Secrets are left out.
  virtual std::string ToString() const = 0;
};

/// Makes the messages of one side by their ids.
struct MessageRegistry {
  struct Entry {
    std::unique_ptr<QxNetMessageBase> (*make)();
    bool fixedSize;
    std::size_t size;  ///< of the body, when fixed
  };
  /// What the client may receive, and what the realm may. Null for an unknown id.
  static const Entry* ForClient(std::uint16_t typeId);
  static const Entry* ForRealm(std::uint16_t typeId);
  /// By qualified name; null for an unknown one.
  static std::unique_ptr<QxNetMessageBase> MakeByName(std::string_view qualifiedName);
  /// Digest of the schema: client and server compare it when they meet.
  static std::string_view VersionFingerprint();
};

}  // namespace corvane
