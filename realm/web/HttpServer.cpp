#include "realm/web/HttpServer.h"

#include <poll.h>

#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "realm/web/Loop.h"
#include "realm/web/Sockets.h"

namespace corvane::realm {
namespace {

constexpr std::size_t maxHead = 64 * 1024;

}  // namespace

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

  /// Handles one complete request of the received data. Returns false if more data is needed.
  bool TakeRequest(const Client& client) {
    std::string_view text = client->received;
    const std::size_t headSize = text.find("\r\n\r\n");
    if (headSize == std::string_view::npos) {
      if (text.size() > maxHead) Send(client, {431, "The head of the request is too long."}, true);
      return false;
    }
    HttpRequest request;
    std::size_t size = headSize + 4;
    try {
      request = HttpRequest::FromHead(text.substr(0, headSize));
      size += request.BodySize();
    } catch (const FormatError& error) {
      Send(client, {400, error.what()}, true);
      return false;
    }
    if (text.size() < size) {
      if (!request.Header("Expect").empty() && !std::exchange(client->askedToGoOn, true))
        client->stream.Send("HTTP/1.1 100 Continue\r\n\r\n");
      return false;
    }
    request.body = text.substr(headSize + 4, size - headSize - 4);
    request.caller = PeerOf(client->stream.Handle());
    client->received.erase(0, size);
    client->askedToGoOn = false;
    Answer(client, request);
    return true;
  }

  void Answer(const Client& client, const HttpRequest& request) {
    HttpReply reply{404, "Nothing is served here."};
    // Handlers are sorted, so the last one that fits has the longest path.
    for (auto handler = handlers.rbegin(); handler != handlers.rend(); ++handler) {
      if (!request.path.starts_with(handler->first)) continue;
      try {
        reply = handler->second(request);
      } catch (const std::exception& error) {
        reply = {500, error.what()};
      }
      break;
    }
    if (request.method == "GET" && reply.status == 200) reply.CutRange(request.Header("Range"));
    const bool last = request.Header("Connection") == "close";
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
    client->lastReply = last || reply.cutAfter;
    client->stream.Send(reply.Head() + (last ? "Connection: close\r\n\r\n" : "\r\n"));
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
