#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <stop_token>
#include <thread>
#include <vector>

#include "net/ProtocolOptions.h"
#include "net/Sockets.h"
#include "protocol/QxNetMessageBase.h"

namespace corvane {

/// What happened on a connection.
struct ConnectionEvent {
  enum class Kind : std::uint8_t { Connected, ConnectionFailed, Received, Disconnected };
  Kind kind;
  std::unique_ptr<QxNetMessageBase> message = nullptr;  ///< when received
  double due = 0;                                       ///< by the clock; later than now only on a line made slow
};

/// One connection on a worker of its own, which connects, sends, receives and decodes. The main thread gives it frames
/// and takes what happened, in the order in which it happened; it never waits for the worker.
class ProtocolBase {
 public:
  /// Begins to connect.
  static std::unique_ptr<ProtocolBase> Open(const ProtocolOptions& options);
  /// Waits for the worker: close first and let it end.
  virtual ~ProtocolBase() = default;

  void SendBytes(std::span<const std::uint8_t> frame);
  /// Lets go what was given since the last time.
  void Flush();
  /// What has happened since the last time, up to a loss of the connection.
  std::vector<ConnectionEvent> TakeEvents();

  /// Asks the worker to end. It still sends what it was given, as far as the other side takes it at once.
  void Close();
  bool Ended() const { return ended_; }

  /// Seconds by which everything that happens is held up, to see how the game feels on a slow line. Kept from run to
  /// run; main thread.
  struct ArtificialLatency {
    float min = 0;
    float max = 0;
  };
  static void SetArtificialLatency(ArtificialLatency latency);
  static void LoadArtificialLatenciesFromPlayerPrefs();

 protected:
  static constexpr std::chrono::seconds ConnectTime{5};

  struct Outgoing {
    std::vector<std::uint8_t> bytes;
    std::vector<std::size_t> ends;  // of the frames in it

    void Clear() {
      bytes.clear();
      ends.clear();
    }
  };

  explicit ProtocolBase(const ProtocolOptions& options) : options_(options) {}

  // --- for the worker ---
  /// Connects, says so, and works until the connection is over or it is asked to stop.
  virtual void Run(std::stop_token stop) = 0;
  void Connected();
  void Received(std::unique_ptr<QxNetMessageBase> message);
  /// Gives what waits to be sent for an empty one.
  void TakeOutgoing(Outgoing& empty);

  /// Each last class calls it in its destructor, since the worker uses all of it.
  void Join();

  const ProtocolOptions options_;
  const WakeUp wakeUp_;

 private:
  void Work(std::stop_token stop);
  void Post(ConnectionEvent event);

  std::mutex lock_;  // of the following two
  Outgoing outgoing_;
  std::vector<ConnectionEvent> events_;

  bool unflushed_ = false;  // the main thread's
  bool connected_ = false;  // the worker's
  std::atomic<bool> ended_ = false;
  std::jthread worker_;
};

}  // namespace corvane
