#include "net/TCPProtocol.h"

#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "net/TcpLine.h"

namespace corvane {

void TCPProtocol::Run(std::stop_token stop) {
  Socket socket;
  try {
    socket = ConnectTo(options_.Host, options_.Port, In(ConnectTime), stop);
  } catch (const Error& error) {
    if (!stop.stop_requested()) Logger::Warning(std::string("Unable to connect socket synchronously: ") + error.what());
    return;
  }
  Outgoing outgoing;
  const auto take = [&](TcpLine::Bytes& empty) {
    outgoing.Clear();
    std::swap(outgoing.bytes, empty);
    TakeOutgoing(outgoing);
    std::swap(outgoing.bytes, empty);
  };
  TcpLine line(std::move(socket), options_.NoDelay, {take, [this](auto bytes) { return Receive(bytes); }});
  Connected();
  line.Serve(wakeUp_, stop);
}

bool TCPProtocol::Receive(std::span<const std::uint8_t> bytes) {
  cutter_.Append(bytes);
  while (auto message = cutter_.Next()) Received(std::move(message));
  return !cutter_.Lost();
}

}  // namespace corvane
