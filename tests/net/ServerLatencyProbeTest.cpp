/*
 * Lets the probe choose among three loopback addresses: one where nobody listens, one whose queue
 * of waiting connections is already full, and one with room. The probe writes its choice into the
 * launch object. The test drives it by hand, accepting connections and stepping the driver in one
 * loop, so both listeners must be ready before the probe starts.
 */
#include "net/ServerLatencyProbe.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <thread>

#include "engine/Driver.h"
#include "net/Sockets.h"
#include "support/LogLines.h"

namespace corvane {
namespace {

/// Clients that find the backlog full try again a second later.
Socket Listen(const std::string& host, int waitingRoom) {
  // Non-blocking, so that accept in the test's loop returns at once when no client is waiting.
  Socket socket(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
  const int on = 1;
  setsockopt(socket.Handle(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(ServerLatencyProbe::Port);
  inet_pton(AF_INET, host.c_str(), &address.sin_addr);
  EXPECT_EQ(bind(socket.Handle(), reinterpret_cast<sockaddr*>(&address), sizeof address), 0) << strerror(errno);
  EXPECT_EQ(listen(socket.Handle(), waitingRoom), 0);
  return socket;
}

TEST(ServerLatencyProbe, ChoosesTheFastestReachableServer) {
  const LogLines log;
  engine::Driver driver({.offScreen = true});
  // The port is fixed, so each process uses its own addresses. This lets tests run in parallel.
  const auto address = [](int last) {
    // Process 1000 gets 127.5.0.x: 1000 / 250 is 4, plus 1 is 5, and 1000 % 250 is 0. The
    // addresses repeat for process ids that are 62500 apart.
    const pid_t id = getpid();
    return "127." + std::to_string(1 + id / 250 % 250) + '.' + std::to_string(id % 250) + '.' + std::to_string(last);
  };
  const std::string deaf = address(1), slow = address(2), quick = address(3);
  const Socket far = Listen(slow, 0), near = Listen(quick, 4);
  // Linux still queues one connection with a waiting room of 0. This one takes that place, so the
  // probe's first attempt at the slow server finds no room.
  const Socket inTheWay = ConnectTo(slow, ServerLatencyProbe::Port, In(std::chrono::seconds(1)), {});

  JsonObject launch = JsonObject::Parse(R"({"gameServerHost":"x","gameServerHosts":[")" + deaf + R"(",")" + slow +
                                        R"(",")" + quick + R"("]})");
  const engine::RoutineHandle probe = engine::Run(ServerLatencyProbe::Run(launch));
  const Deadline end = In(std::chrono::seconds(5));
  while (probe.Running() && std::chrono::steady_clock::now() < end) {
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    // The temporary Socket closes the accepted connection at once. The first round removes the
    // connection that is in the way, so the probe's retry gets through.
    for (const Socket* server : {&far, &near}) Socket(accept(server->Handle(), nullptr, nullptr));
    driver.Step();
  }
  EXPECT_EQ(launch.GetOr("gameServerHost", ""), quick);
  EXPECT_TRUE(log.Contain("Unable to connect to " + deaf + ": Connection refused")) << log.Text();
  // The retry comes after about a second, so the time starts with 1. The digits after it vary and
  // are not compared.
  EXPECT_TRUE(log.Contain("Connect time for " + slow + ": 1")) << log.Text();
}

}  // namespace
}  // namespace corvane
