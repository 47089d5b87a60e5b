#include "realm/web/HttpServer.h"

#include <poll.h>
#include <strings.h>

#include <algorithm>
#include <charconv>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "realm/web/Loop.h"
#include "realm/web/Sockets.h"

namespace corvane::realm {
namespace {

constexpr std::size_t maxHead = 64 * 1024;
constexpr std::size_t maxBody = 256 * 1024 * 1024;

bool SameName(std::string_view a, std::string_view b) {
  return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

std::optional<std::size_t> Number(std::string_view text) {
  std::size_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

std::string Decode(std::string_view text, bool plusIsBlank) {
  std::string result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    unsigned char byte = 0;
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(text.data() + i + 1, text.data() + i + 3, byte, 16).ptr == text.data() + i + 3) {
      result += static_cast<char>(byte);
      i += 2;
    } else {
      result += plusIsBlank && text[i] == '+' ? ' ' : text[i];
    }
  }
  return result;
}

std::string_view Cut(std::string_view& text, std::string_view at) {
  const std::size_t place = text.find(at);
  const std::string_view head = text.substr(0, place);
  text = place == std::string_view::npos ? std::string_view() : text.substr(place + at.size());
  return head;
}

/// What a GET asked for of a whole body: "bytes=5-", "bytes=5-9" or "bytes=-5".
void CutRange(std::string_view asked, HttpReply& reply) {
  if (!asked.starts_with("bytes=") || asked.find(',') != std::string_view::npos) return;
  asked.remove_prefix(6);
  const std::size_t whole = reply.body.size();
  const auto first = Number(Cut(asked, "-"));
  const auto last = Number(asked);
  if (!first && !last) return;
  const std::size_t begin = first ? *first : whole - std::min(*last, whole);
  const std::size_t end = first && last ? std::min(*last + 1, whole) : whole;
  if (begin >= whole || begin >= end) {
    reply = {416, "", {{"Content-Range", "bytes */" + std::to_string(whole)}}};
    return;
  }
  reply.status = 206;
  reply.headers.emplace_back(
      "Content-Range", "bytes " + std::to_string(begin) + "-" + std::to_string(end - 1) + "/" + std::to_string(whole));
  reply.body = reply.body.substr(begin, end - begin);
}

}  // namespace

std::string_view HttpRequest::Header(std::string_view name) const {
  for (const auto& [key, value] : headers)
    if (SameName(key, name)) return value;
  return {};
}

std::vector<std::pair<std::string, std::string>> HttpRequest::Form() const {
  std::vector<std::pair<std::string, std::string>> fields;
  for (std::string_view left = body; !left.empty();) {
    std::string_view field = Cut(left, "&");
    const std::string name = Decode(Cut(field, "="), true);
    fields.emplace_back(name, Decode(field, true));
  }
  return fields;
}

HttpReply HttpServer::File(const std::filesystem::path& folder, std::string_view name) {
  const std::filesystem::path inside = std::filesystem::path(name).relative_path().lexically_normal();
  std::error_code error;
  if (inside.empty() || *inside.begin() == ".." || !std::filesystem::is_regular_file(folder / inside, error))
    return {404, "There is no such file."};
  std::ifstream file(folder / inside, std::ios::binary);
  std::ostringstream body;
  body << file.rdbuf();
  return {200, std::move(body).str(), {{"Content-Type", "application/octet-stream"}}};
}

struct HttpServer::State : std::enable_shared_from_this<HttpServer::State> {
  State(Loop& loop, const std::string& address, std::uint16_t port) : loop(loop), listener(ListenTcp(address, port)) {}

  struct Connection {
    explicit Connection(Socket socket) : stream(std::move(socket)) {}
    Stream stream;
    std::string received;
    bool answering = false;  // one request at a time, in order
    bool lastReply = false;
    bool askedToGoOn = false;
  };
  using Client = std::shared_ptr<Connection>;

  void Open() {
    loop.Watch(listener.Handle(), POLLIN, [this](short) {
      while (Socket socket = Accept(listener)) {
        const auto client = std::make_shared<Connection>(std::move(socket));
        clients.insert(client);
        Watch(client);
      }
    });
  }

  void Close() {
    loop.Forget(listener.Handle());
    while (!clients.empty()) Drop(*clients.begin());
  }

  void Watch(const Client& client) {
    const short events = static_cast<short>(POLLIN | (client->stream.Waiting() ? POLLOUT : 0));
    loop.Watch(client->stream.Handle(), events, [this, client](short) { Serve(client); });
  }

  void Drop(Client client) {
    loop.Forget(client->stream.Handle());
    clients.erase(client);
  }

  void Serve(const Client& client) {
    bool open = client->stream.Receive(client->received) && client->stream.Flush();
    while (open && !client->answering && !client->lastReply && TakeRequest(client)) {
    }
    open = open && client->stream.Flush();
    if (!open || (client->lastReply && !client->stream.Waiting()))
      Drop(client);
    else
      Watch(client);
  }

  /// Reads one whole request off what was received and answers it; false when more must come first.
  bool TakeRequest(const Client& client) {
    std::string_view text = client->received;
    const std::size_t headSize = text.find("\r\n\r\n");
    if (headSize == std::string_view::npos) {
      if (text.size() > maxHead) Send(client, {431, "The head of the request is too long."}, true);
      return false;
    }
    std::string_view head = text.substr(0, headSize);
    std::string_view line = Cut(head, "\r\n");
    HttpRequest request;
    request.method = Cut(line, " ");
    std::string_view target = Cut(line, " ");
    request.path = Decode(Cut(target, "?"), false);
    request.query = target;
    while (!head.empty()) {
      std::string_view value = Cut(head, "\r\n");
      const std::string_view name = Cut(value, ":");
      value.remove_prefix(std::min(value.find_first_not_of(' '), value.size()));
      request.headers.emplace_back(name, value);
    }

    const std::string_view length = request.Header("Content-Length");
    const auto bodySize = length.empty() ? 0 : Number(length);
    if (!line.starts_with("HTTP/1.") || !request.Header("Transfer-Encoding").empty() || !bodySize ||
        *bodySize > maxBody) {
      Send(client, {400, "This request cannot be read."}, true);
      return false;
    }
    const std::size_t size = headSize + 4 + *bodySize;
    if (text.size() < size) {
      if (SameName(request.Header("Expect"), "100-continue") && !std::exchange(client->askedToGoOn, true))
        client->stream.Send("HTTP/1.1 100 Continue\r\n\r\n");
      return false;
    }
    request.body = text.substr(headSize + 4, *bodySize);
    client->received.erase(0, size);
    client->askedToGoOn = false;
    Answer(client, request);
    return true;
  }

  void Answer(const Client& client, const HttpRequest& request) {
    HttpReply reply{404, "Nothing is served here."};
    // The longest beginning is the last that is not behind the path itself.
    for (auto handler = handlers.rbegin(); handler != handlers.rend(); ++handler) {
      if (!request.path.starts_with(handler->first)) continue;
      try {
        reply = handler->second(request);
      } catch (const std::exception& error) {
        reply = {500, error.what()};
      }
      break;
    }
    if (request.method == "GET" && reply.status == 200 && !request.Header("Range").empty())
      CutRange(request.Header("Range"), reply);
    const bool last = SameName(request.Header("Connection"), "close");
    if (reply.delaySeconds <= 0) return Send(client, reply, last);
    client->answering = true;
    loop.After(reply.delaySeconds, [self = weak_from_this(), weak = std::weak_ptr(client), reply, last] {
      const auto state = self.lock();
      const auto waiting = weak.lock();
      if (!state || !waiting) return;
      waiting->answering = false;
      state->Send(waiting, reply, last);
      state->Serve(waiting);
    });
  }

  void Send(const Client& client, const HttpReply& reply, bool last) {
    std::string head = "HTTP/1.1 " + std::to_string(reply.status) +
                       " .\r\nContent-Length: " + std::to_string(reply.body.size()) + "\r\n";
    for (const auto& [name, value] : reply.headers) head += name + ": " + value + "\r\n";
    client->lastReply = last || reply.cutAfter;
    if (last) head += "Connection: close\r\n";
    client->stream.Send(head + "\r\n");
    client->stream.Send(std::string_view(reply.body).substr(0, reply.cutAfter.value_or(std::string::npos)));
  }

  Loop& loop;
  Socket listener;
  std::set<Client> clients;
  std::map<std::string, Handler> handlers;
};

HttpServer::HttpServer(const std::string& address, std::uint16_t port)
    : ownLoop_(std::make_unique<Loop>()),
      state_(std::make_shared<State>(*ownLoop_, address, port)),
      root_("http://" + address + ":" + std::to_string(PortOf(state_->listener))) {
  ownLoop_->Do([this] { state_->Open(); });
}

HttpServer::HttpServer(Loop& loop, const std::string& address, std::uint16_t port)
    : state_(std::make_shared<State>(loop, address, port)),
      root_("http://" + address + ":" + std::to_string(PortOf(state_->listener))) {
  loop.Do([this] { state_->Open(); });
}

HttpServer::~HttpServer() {
  state_->loop.Do([this] {
    state_->Close();
    state_.reset();
  });
}

void HttpServer::Handle(std::string path, Handler handler) {
  state_->loop.Do([&] { state_->handlers[std::move(path)] = std::move(handler); });
}

void HttpServer::Serve(std::string path, std::filesystem::path folder) {
  const std::size_t prefix = path.size();
  Handle(std::move(path), [folder = std::move(folder), prefix](const HttpRequest& request) {
    return File(folder, std::string_view(request.path).substr(prefix));
  });
}

}  // namespace corvane::realm
