#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <source_location>
#include <string>
#include <utility>
#include <vector>

#include "engine/Routine.h"
#include "foundation/EventManager.h"
#include "foundation/Services.h"
#include "net/ProtocolOptions.h"
#include "net/TapShieldType.h"

namespace corvane {

struct MessageClass;
struct ConnectionEvent;
class QxNetMessageBase;
class QxServerRequest;
class QxServerResponse;
class QxLogin_ConnectStatusResponse;
enum class QxLogin_LoginStatus : std::uint8_t;

/// How a request ended.
enum class ResponseResult : std::int32_t {
  SUCCESS,    ///< the server answered; whether it did what was asked is in the response's own `success`
  FAILURE,    ///< no answer in time, or one of another class
  CANCELLED,  ///< the connection went down first
};

struct RequestOptions {
  TapShieldType shield = TapShieldType::Show;
  double timeout = 10;  ///< seconds
};

/// What `co_await` gives for a request.
template <class Response>
struct Reply {
  ResponseResult result = ResponseResult::CANCELLED;
  std::shared_ptr<Response> response;  ///< null unless the result is SUCCESS

  explicit operator bool() const { return response != nullptr; }
  Response* operator->() const { return response.get(); }
};

/// The link to the game server, through which every feature talks to it. Main thread only.
///
///   comms.Request(request, {.timeout = 15}, Bound(this, [this](ResponseResult result, XResponse* response) {
///     if (!response || !response->success) return ShowFailure();
///     ...
///   }));
///   auto reply = co_await comms.Request(request, {.shield = TapShieldType::None});
///   subscription = comms.AddServerMessageListener<XMessage>([this](const XMessage& message) { ... });
class CommsManager : public IService {
 public:
  /// The one of the process, made on first use.
  static CommsManager& Instance();

  CommsManager();
  ~CommsManager() override;

  // --- for every feature ---

  /// Sends the request and calls back exactly once. The response is null unless the result is SUCCESS; the callback may
  /// move out of it. Before the login is through, the request waits without growing older.
  template <class Message, class Callback>
  void Request(Message request, const RequestOptions& options, Callback callback) {
    using Response = typename Message::Response;
    Start(std::make_unique<Message>(std::move(request)), options, Response::Class,
          [callback = std::move(callback)](ResponseResult result, QxServerResponse* response) mutable {
            callback(result, static_cast<Response*>(response));
          });
  }

  /// The same for a routine: `if (auto reply = co_await comms.Request(request)) reply->...`
  template <class Message>
  [[nodiscard]] auto Request(Message request, const RequestOptions& options = {}) {
    using Response = typename Message::Response;
    engine::Answer<Reply<Response>> reply;
    Request(std::move(request), options, [reply](ResponseResult result, Response* response) mutable {
      reply.Set({result, response ? std::make_shared<Response>(std::move(*response)) : nullptr});
    });
    return reply.Arrived();
  }

  /// Sends a message whose answer, if there is one, nobody waits for. Dropped while nobody is logged in.
  template <class Message>
  void SendServerMessage(Message message) {
    Send(std::make_unique<Message>(std::move(message)));
  }

  /// Called for every message of exactly this class that the server sends unasked.
  template <class Message>
  [[nodiscard]] Subscription AddServerMessageListener(std::function<void(const Message&)> listener,
                                                      std::source_location where = std::source_location::current()) {
    return Listen(
        Message::messageId,
        [listener = std::move(listener)](const QxNetMessageBase& message) {
          listener(static_cast<const Message&>(message));
        },
        where);
  }

  /// Hands a message that came inside another one to its listeners, at once, as if the server had sent it by itself.
  void ReceiveForwardedServerMessage(const QxNetMessageBase& message);

  /// Whether messages of all kinds can be sent: connected and logged in.
  bool IsConnected() const;

  // --- for the login ---

  /// The response is there when the connection was accepted; otherwise status and reason say why not.
  using OnServerConnected = std::function<void(bool success, QxLogin_LoginStatus statusCode,
                                               const std::string& failReason, QxLogin_ConnectStatusResponse* response)>;

  /// Whether there is no connection, not even one being made.
  bool CanConnect() const;
  /// Connects and introduces the client. Calls back once, unless there is a connection already.
  void Connect(const ProtocolOptions& options, OnServerConnected callback);
  /// Closes the connection and cancels all requests. With `reconnect` it counts as lost instead of closed.
  void Disconnect(bool reconnect = false);
  /// The player is logged in: from now on every message may leave, and the requests that waited do.
  void BeginAllowingAllMessages();
  /// What the server says unasked before anybody listens for it is kept from the first to the second.
  void KeepUnheardMessages();
  void HandOutUnheardMessages();
  /// One callback each, for the life of the manager.
  void RegisterOnSocketDisconnectedByClientCallback(std::function<void()> callback);
  void RegisterOnSocketDisconnectedUnexpectedlyCallback(std::function<void()> callback);

  // --- for the screens and the debug tools ---

  /// Puts up a shield for a request; it is taken away when the returned hold goes.
  void SetShield(std::function<std::shared_ptr<void>(TapShieldType, const QxServerRequest&)> show);

  std::size_t TotalInProgressRequests() const;
  /// By request id: the message, how long it has been waiting, and its time-out.
  std::vector<std::pair<std::string, std::string>> GetInProgressRequestData() const;

 private:
  void Start(std::unique_ptr<QxServerRequest> request, const RequestOptions& options, const MessageClass& expected,
             std::function<void(ResponseResult, QxServerResponse*)> finish);
  void Send(std::unique_ptr<QxNetMessageBase> message);
  Subscription Listen(std::uint16_t typeId, std::function<void(const QxNetMessageBase&)> listener,
                      std::source_location where);

  // Every step.
  void HandOut();
  void Handle(ConnectionEvent& event);
  void Tick();
  /// First words on a new connection.
  void Introduce();

  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace corvane
