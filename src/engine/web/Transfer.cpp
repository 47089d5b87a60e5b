/*
 * Sets up a libcurl transfer for a web request and collects its reply. Prepare checks the address
 * and headers, fills in the options and returns an empty string, or a message if the request
 * cannot be made. While the transfer runs, libcurl calls OnHeader and OnBody with the State as
 * user data, and they fill its reply. The State must therefore stay in place until the transfer
 * has ended.
 */
#include "engine/web/Transfer.h"

#include <arpa/inet.h>

#include "foundation/Logger.h"

namespace engine {
namespace {

constexpr long longestSilence = 30;  // real seconds; also limits connecting

/// Returns a part of the address as the library reads it.
std::string PartOf(CURLU* address, CURLUPart part) {
  char* text = nullptr;
  if (curl_url_get(address, part, &text, 0) != CURLUE_OK) return {};
  std::string result = text;
  curl_free(text);
  return result;
}

bool IsThisMachine(const std::string& host) {
  in_addr address{};
  // Names other than localhost are not looked up. For a numeric IPv4 address the first byte
  // decides, so the whole loopback range counts.
  return host == "localhost" || host == "[::1]" ||
         (inet_pton(AF_INET, host.c_str(), &address) == 1 && ntohl(address.s_addr) >> 24 == 127);
}

/// Returns "https", or "http" for this machine. Empty for all other addresses.
std::string AllowedScheme(const std::string& address) {
  // Uses libcurl's own parser, so the check sees the same scheme and host as the transfer will.
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), &curl_url_cleanup);
  if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return {};
  const std::string scheme = PartOf(url.get(), CURLUPART_SCHEME);
  if (scheme == "https" || (scheme == "http" && IsThisMachine(PartOf(url.get(), CURLUPART_HOST)))) return scheme;
  return {};
}

std::string FormText(const std::vector<std::pair<std::string, std::string>>& form) {
  std::string text;
  for (const auto& [name, value] : form) text += (text.empty() ? "" : "&") + Escaped(name) + '=' + Escaped(value);
  return text;
}

// Returning anything other than the given size makes libcurl abort the transfer, which is how
// refusals and failures end it.
std::size_t OnBody(char* data, std::size_t, std::size_t size, void* user) {
  auto& call = *static_cast<WebCall::State*>(user);
  std::string& body = call.reply.body;
  if (body.empty()) {
    curl_off_t length = 0;
    curl_easy_getinfo(call.handle.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    // The length is negative when the server does not announce one; 0 then stands for unknown.
    call.expected = length > 0 ? static_cast<std::uint64_t>(length) : 0;
  }
  // Checked before the piece is stored: with a limit of 100 bytes and 80 received, a piece of 30
  // ends the transfer. An announced length above the limit ends it at the first piece.
  if (body.size() + size > call.request.largestBody || call.expected > call.request.largestBody) {
    call.reply.error = "The reply is too large";
    return 0;
  }
  // An exception must not pass through libcurl's C code, so a failed allocation becomes an abort.
  const bool kept = corvane::Logger::Guard([&] {
    if (body.empty()) body.reserve(call.expected);
    body.append(data, size);
  });
  call.received = body.size();
  return kept ? size : 0;
}

std::size_t OnHeader(char* data, std::size_t, std::size_t size, void* user) {
  auto& headers = static_cast<WebCall::State*>(user)->reply.headers;
  const std::string_view line(data, size);
  if (line.starts_with("HTTP/")) headers.clear();  // earlier headers belong to a redirect
  const std::size_t colon = line.find(':');
  // Lines without a colon, such as the blank one that ends the headers, are skipped.
  if (colon == line.npos) return size;
  std::string_view value = line.substr(colon + 1);
  value.remove_prefix(std::min(value.find_first_not_of(" \t"), value.size()));
  // For a blank value the search returns npos, and adding 1 wraps it to 0, which leaves an empty
  // value.
  value = value.substr(0, value.find_last_not_of(" \t\r\n") + 1);
  return corvane::Logger::Guard([&] { headers.emplace_back(line.substr(0, colon), value); }) ? size : 0;
}

}  // namespace

std::string WebCall::State::Prepare() {
  handle.reset(curl_easy_init());
  if (!handle) return "No request can be made";
  // Also limits the transfer to this scheme. Redirects may lead to https only, even from an http
  // address on this machine.
  const std::string scheme = AllowedScheme(request.address);
  if (scheme.empty()) return "The address is refused: it must be one of https";
  const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle.get(), option, value); };

  set(CURLOPT_URL, request.address.c_str());
  set(CURLOPT_PROTOCOLS_STR, scheme.c_str());
  set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
  set(CURLOPT_FOLLOWLOCATION, long{request.redirects > 0});
  set(CURLOPT_MAXREDIRS, long{request.redirects});
  if (scheme == "http") set(CURLOPT_PROXY, "");  // a proxy cannot reach servers on this machine
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // a hanging look-up must not delay other requests
  // Ends a dead connection even if the request has no time limit.
  set(CURLOPT_CONNECTTIMEOUT, longestSilence);
  set(CURLOPT_LOW_SPEED_TIME, longestSilence);
  set(CURLOPT_LOW_SPEED_LIMIT, 1L);
  set(CURLOPT_PRIVATE, this);
  set(CURLOPT_WRITEFUNCTION, OnBody);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_HEADERFUNCTION, OnHeader);
  set(CURLOPT_HEADERDATA, this);
  // An open range asks for the rest: 500 becomes "500-". The temporary text suffices because
  // libcurl copies string options.
  if (request.resumeFrom > 0) set(CURLOPT_RANGE, (std::to_string(request.resumeFrom) + '-').c_str());

  if (request.method != WebRequest::Method::Get) {
    // Kept in a member because libcurl does not copy the body given as CURLOPT_POSTFIELDS; it must
    // live until the transfer ends.
    formText = FormText(request.form);
    const std::string& body = request.form.empty() ? request.body : formText;
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
    set(CURLOPT_POSTFIELDS, body.data());
    // The body options make the request a POST, so only the method name needs replacing.
    if (request.method == WebRequest::Method::Put) set(CURLOPT_CUSTOMREQUEST, "PUT");
  }

  const auto addHeader = [this](const std::string& line) {
    // On failure the old list stays owned and unchanged. On success the result contains the old
    // list, which is released first so that reset does not free it.
    if (curl_slist* longer = curl_slist_append(headers.get(), line.c_str())) {
      headers.release();
      headers.reset(longer);
    }
  };
  addHeader("Expect:");  // sends the body without waiting
  // A GET has no body to describe, and for forms libcurl adds the fitting type itself.
  bool hasType = request.method == WebRequest::Method::Get || !request.form.empty();
  for (const auto& [name, value] : request.headers) {
    // The explicit length of 3 includes the null character, which would otherwise end the search
    // text and later cut the header short.
    if ((name + value).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos)
      return "A header is refused: it holds a line break";
    hasType |= curl_strequal(name.c_str(), "Content-Type") != 0;
    // To libcurl, "Name;" means a header with an empty value, whereas "Name:" would remove the
    // header.
    addHeader(name + (value.empty() ? ";" : ": " + value));
  }
  if (!hasType) addHeader("Content-Type: application/octet-stream");
  set(CURLOPT_HTTPHEADER, headers.get());
  return {};
}

}  // namespace engine
