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

/// The result of a request.
enum class ResponseResult : std::int32_t {
  SUCCESS,    ///< the server answered; the response's `success` tells whether it did what was asked
  FAILURE,    ///< timeout, or a response of the wrong class
  CANCELLED,  ///< the connection was lost or closed
};

struct RequestOptions {
  TapShieldType shield = TapShieldType::Show;
  double timeout = 10;  ///< seconds
  /// True for the steps of the login, which are sent before everything else and never wait for another connection.
  bool belongsToLogin = false;
  /// True if the caller asks again after a lost connection. Otherwise the player is told that the answer is missing.
  bool isRepeated = false;
};

/// The result of `co_await` on a request.
template <class Response>
struct Reply {
  ResponseResult result = ResponseResult::CANCELLED;
  std::shared_ptr<Response> response;  ///< null unless the result is SUCCESS

  explicit operator bool() const { return response != nullptr; }
  Response* operator->() const { return response.get(); }
};

/// The connection to the game server. Main thread only.
///
///   comms.Request(request, {.timeout = 15}, Bound(this, [this](ResponseResult result, XResponse* response) {
///     if (!response || !response->success) return ShowFailure();
///     ...
///   }));
///   auto reply = co_await comms.Request(request, {.shield = TapShieldType::None});
///   subscription = comms.AddServerMessageListener<XMessage>([this](const XMessage& message) { ... });
class CommsManager : public IService {
 public:
  /// Created on first use.
  static CommsManager& Instance();

  CommsManager();
  ~CommsManager() override;

  // --- for all features ---

  /// Sends the request and calls back exactly once. The response is null unless the result is SUCCESS. The callback may
  /// move from it. Without a connection, the request keeps its shield and is sent after the next login. Its timeout
  /// starts then.
  template <class Message, class Callback>
  void Request(Message request, const RequestOptions& options, Callback callback) {
    using Response = typename Message::Response;
    Start(std::make_unique<Message>(std::move(request)), options, Response::Class,
          [callback = std::move(callback)](ResponseResult result, QxServerResponse* response) mutable {
            callback(result, static_cast<Response*>(response));
          });
  }

  /// For routines: `if (auto reply = co_await comms.Request(request)) reply->...`
  template <class Message>
  [[nodiscard]] auto Request(Message request, const RequestOptions& options = {}) {
    using Response = typename Message::Response;
    engine::Answer<Reply<Response>> reply;
    Request(std::move(request), options, [reply](ResponseResult result, Response* response) mutable {
      reply.Set({result, response ? std::make_shared<Response>(std::move(*response)) : nullptr});
    });
    return reply.Arrived();
  }

  /// Sends a message without waiting for a response. Without a connection, it is sent after the next login.
  template <class Message>
  void SendServerMessage(Message message) {
    Send(std::make_unique<Message>(std::move(message)));
  }

  /// Subscribes to messages of exactly this class that the server sends without a request.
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

  /// Passes a message to its listeners that arrived inside another message.
  void ReceiveForwardedServerMessage(const QxNetMessageBase& message);

  /// True if the client is connected and logged in.
  bool IsConnected() const;

  // --- for the login ---

  /// The response is only set if the server accepted the connection. Otherwise status and reason explain the failure.
  using OnServerConnected = std::function<void(bool success, QxLogin_LoginStatus statusCode,
                                               const std::string& failReason, QxLogin_ConnectStatusResponse* response)>;

  /// True if there is no connection and no attempt to connect.
  bool CanConnect() const;
  /// Connects and starts the handshake. Calls back once, unless a connection exists.
  void Connect(const ProtocolOptions& options, OnServerConnected callback);
  /// Closes the connection and cancels the requests that were sent. With `reconnect`, the connection counts as lost,
  /// and everything that was not sent yet waits for the next login. Otherwise, that is cancelled, too.
  void Disconnect(bool reconnect = false);
  /// Keeps messages without a listener until the account that needs them exists.
  void KeepUnheardMessages();
  /// Called when the account is ready. Delivers the kept messages, sends everything that waited, and allows all
  /// messages.
  void BeginAllowingAllMessages();
  /// Cancels requests that wait for the next login and ends lost shields, because the player must not wait for it.
  void CancelWaitingRequests();
  /// Ends the shields of requests that lost their connection before the answer. They must stay until the screens show
  /// whether these requests have happened. Otherwise players would repeat them and could pay twice. Returns true if one
  /// of them is not repeated, so that the player must be told.
  bool EndLostShields();
  /// Each takes one callback, which stays until the manager is destroyed.
  void RegisterOnSocketDisconnectedByClientCallback(std::function<void()> callback);
  void RegisterOnSocketDisconnectedUnexpectedlyCallback(std::function<void()> callback);

  // --- for the screens and the debug tools ---

  /// Sets the function that shows a shield for a request. Destroying the returned object removes the shield.
  void SetShield(std::function<std::shared_ptr<void>(TapShieldType, const QxServerRequest&)> show);

  std::size_t TotalInProgressRequests() const;
  /// Lists running requests by id, with their message, waiting time and timeout.
  std::vector<std::pair<std::string, std::string>> GetInProgressRequestData() const;

 private:
  void Start(std::unique_ptr<QxServerRequest> request, const RequestOptions& options, const MessageClass& expected,
             std::function<void(ResponseResult, QxServerResponse*)> finish);
  void Send(std::unique_ptr<QxNetMessageBase> message);
  Subscription Listen(std::uint16_t typeId, std::function<void(const QxNetMessageBase&)> listener,
                      std::source_location where);

  // Called in every step.
  void HandOut();
  void Handle(ConnectionEvent& event);
  void Tick();
  /// Sends the first message on a new connection.
  void Introduce();

  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace corvane
