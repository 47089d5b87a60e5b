#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace corvane {

/// DIGEST-MD5 authentication. Both sides prove that they know the password without sending it.
struct DigestLogin {
  std::string user;
  std::string password;
  std::string service;        ///< "xmpp/host"
  std::string realm = {};     ///< the server's authentication domain
  std::string nonce = {};     ///< chosen by the server
  std::string ourNonce = {};  ///< chosen by the client

  enum class Side : std::uint8_t { Client, Server };
  /// Calculates 32 hexadecimal digits that require the password.
  std::string Proof(Side by) const;

  /// Returns the response to the server's challenge. Throws FormatError for unsupported options.
  std::string Answer(std::string_view challenge);
  /// Checks the server's proof that it knows the password.
  bool IsProvenBy(std::string_view serversWord) const;

  /// Finds a value in `name="value",other=value`. Returns an empty text if it is missing.
  static std::string Value(std::string_view list, std::string_view name);
};

/// Encodes bytes for XML.
std::string ToBase64(std::string_view bytes);
/// Throws FormatError for invalid texts.
std::string FromBase64(std::string_view text);

}  // namespace corvane
