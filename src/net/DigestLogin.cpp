#include "net/DigestLogin.h"

#include <openssl/evp.h>

#include <algorithm>

#include "foundation/Errors.h"
#include "foundation/QxGukey.h"

namespace corvane {
namespace {

constexpr std::string_view count = "00000001";  // number of uses of the nonce

std::string Md5(std::string_view text) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned int size = 0;
  if (!EVP_Digest(text.data(), text.size(), digest, &size, EVP_md5(), nullptr)) throw Error("MD5 is not available.");
  return {reinterpret_cast<const char*>(digest), size};
}

std::string Hex(std::string_view bytes) {
  std::string text;
  for (const char byte : bytes)
    for (const int shift : {4, 0}) text += "0123456789abcdef"[static_cast<unsigned char>(byte) >> shift & 15];
  return text;
}

std::string Quoted(std::string_view text) {
  std::string quoted = "\"";
  for (const char c : text) {
    if (c == '"' || c == '\\') quoted += '\\';
    quoted += c;
  }
  return quoted + '"';
}

}  // namespace

std::string DigestLogin::Proof(Side by) const {
  const std::string secret = Md5(user + ":" + realm + ":" + password) + ":" + nonce + ":" + ourNonce;
  const std::string about = (by == Side::Client ? "AUTHENTICATE:" : ":") + service;
  return Hex(
      Md5(Hex(Md5(secret)) + ":" + nonce + ":" + std::string(count) + ":" + ourNonce + ":auth:" + Hex(Md5(about))));
}

std::string DigestLogin::Answer(std::string_view challenge) {
  nonce = Value(challenge, "nonce");
  realm = Value(challenge, "realm");
  const std::string ways = "," + Value(challenge, "qop") + ",";
  if (nonce.empty() || Value(challenge, "algorithm") != "md5-sess" ||
      (ways != ",," && ways.find(",auth,") == ways.npos))
    throw FormatError("The server's challenge is not valid for DIGEST-MD5.");
  ourNonce = QxGukey::NewRandom().ToString();
  return "username=" + Quoted(user) + ",realm=" + Quoted(realm) + ",nonce=" + Quoted(nonce) +
         ",cnonce=" + Quoted(ourNonce) + ",nc=" + std::string(count) + ",qop=auth,digest-uri=" + Quoted(service) +
         ",response=" + Proof(Side::Client) + ",charset=utf-8";
}

bool DigestLogin::IsProvenBy(std::string_view serversWord) const {
  return !ourNonce.empty() && Value(serversWord, "rspauth") == Proof(Side::Server);
}

std::string DigestLogin::Value(std::string_view list, std::string_view name) {
  for (std::size_t at = 0; at < list.size(); ++at) {
    const std::size_t equals = std::min(list.find('=', at), list.size());
    std::string_view its = list.substr(at, equals - at);
    while (its.starts_with(' ')) its.remove_prefix(1);
    std::string value;
    at = equals + 1;
    const bool isQuoted = at < list.size() && list[at] == '"';
    for (at += isQuoted; at < list.size() && list[at] != (isQuoted ? '"' : ','); ++at) {
      if (isQuoted && list[at] == '\\' && at + 1 < list.size()) ++at;
      value += list[at];
    }
    if (its == name) return value;
    if (isQuoted) at = std::min(list.find(',', at), list.size());
  }
  return {};
}

std::string ToBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // plus the final zero
  text.resize(static_cast<std::size_t>(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                                       reinterpret_cast<const unsigned char*>(bytes.data()),
                                                       static_cast<int>(bytes.size()))));
  return text;
}

std::string FromBase64(std::string_view text) {
  std::string bytes(text.size() / 4 * 3 + 3, '\0');
  const int size = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                                   reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
  if (size < 0) throw FormatError("Invalid base64.");
  const std::size_t padding = text.size() - std::min(text.find_last_not_of('=') + 1, text.size());
  bytes.resize(static_cast<std::size_t>(size) - std::min<std::size_t>({padding, 2, static_cast<std::size_t>(size)}));
  return bytes;
}

}  // namespace corvane
