#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace corvane {

/// A login by DIGEST-MD5: both sides prove that they know the password, which itself never travels.
struct DigestLogin {
  std::string user;
  std::string password;
  std::string service;        ///< "xmpp/host"
  std::string realm = {};     ///< within which the server knows the user
  std::string nonce = {};     ///< of the server's choice
  std::string ourNonce = {};  ///< of the client's

  enum class Side : std::uint8_t { Client, Server };
  /// 32 hexadecimal digits that only somebody who knows the password can find.
  std::string Proof(Side by) const;

  /// The client's answer to the server's challenge. Throws FormatError when the server asks for what we do not do.
  std::string Answer(std::string_view challenge);
  /// Whether the server's last word proves that it knows the password, too.
  bool IsProvenBy(std::string_view serversWord) const;

  /// A value of `name="value",other=value`; empty when there is none.
  static std::string Value(std::string_view list, std::string_view name);
};

/// As bytes travel within XML.
std::string ToBase64(std::string_view bytes);
/// Throws FormatError.
std::string FromBase64(std::string_view text);

}  // namespace corvane
