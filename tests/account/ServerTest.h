/*
 * Lets a test play the server for a player over a local connection. The constructor connects and
 * answers the client's first request. Afterwards a test alternates between driver steps, which let
 * the client work, and Answer, which replies to its requests.
 */
#pragma once

#include "account/Player.h"
#include "net/Peer.h"
#include "protocol/login.h"

namespace corvane {

/// A player whose server is played by the test.
class ServerTest : public PlayerTest {
 protected:
  ServerTest() {
    CommsManager& comms = CommsManager::Instance();
    // The callback holds a reference to this local, which is why the constructor waits for it
    // before it returns.
    bool connected = false;
    comms.Connect({.Host = "127.0.0.1", .Port = peer.Port()}, [&](bool, auto, auto&, auto*) { connected = true; });
    peer.Accept();
    StepUntil([&] { return comms.TotalInProgressRequests() == 1; });
    QxLogin_ConnectStatusResponse welcome;
    welcome.statusCode = QxLogin_LoginStatus::STATUS_LOGIN_CONNECT_SUCCEEDED;
    Answer<QxLogin_ConnectMessage>(welcome);
    StepUntil([&] { return connected; });
    comms.BeginAllowingAllMessages();
  }

  void StepUntil(const std::function<bool()>& condition) {
    ASSERT_TRUE(WaitUntil(condition, [this] { driver.Step(); }));
  }
  void Steps(int count) {
    while (count-- > 0) driver.Step();
  }
  /// Answers the next request of that class. Requests before it stay unanswered.
  template <class Request, class Response>
  Request Answer(Response response, bool success = true) {
    driver.Step();  // sends the client's requests
    while (const auto message = peer.Receive()) {
      const auto* request = dynamic_cast<const Request*>(message.get());
      if (!request) continue;
      // Copied from the request, so that the client can match the two.
      response.requestId = request->requestId;
      response.success = success;
      peer.Send(response);
      return *request;
    }
    ADD_FAILURE() << "No " << Request().QualifiedName();
    return {};
  }

  Peer peer;
};

}  // namespace corvane
