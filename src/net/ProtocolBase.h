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

/// An event of a connection.
struct ConnectionEvent {
  enum class Kind : std::uint8_t { Connected, ConnectionFailed, Received, Disconnected };
  Kind kind;
  std::unique_ptr<QxNetMessageBase> message = nullptr;  ///< only for received messages
  double due = 0;  ///< process time at which to deliver it; later than now only with a simulated delay
};

/// A connection with its own thread, which connects, sends, receives and decodes. The main thread passes frames to it,
/// collects its events in order, and never waits for it.
class ProtocolBase {
 public:
  /// Starts connecting.
  static std::unique_ptr<ProtocolBase> Open(const ProtocolOptions& options);
  /// Waits for the thread, so call Close first and give it time to end.
  virtual ~ProtocolBase() = default;

  void SendBytes(std::span<const std::uint8_t> frame);
  /// Sends the frames added since the last call.
  void Flush();
  /// Returns the events since the last call. A lost connection is the last event.
  std::vector<ConnectionEvent> TakeEvents();

  /// Asks the thread to end. It first sends the remaining frames, as far as the other side accepts them at once.
  void Close();
  bool Ended() const { return ended_; }

  /// Delays all events by this many seconds, so that testers can try a slow connection. Stored in the preferences. Main
  /// thread only.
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
    std::vector<std::size_t> ends;  // end of each frame in `bytes`

    void Clear() {
      bytes.clear();
      ends.clear();
    }
  };

  explicit ProtocolBase(const ProtocolOptions& options) : options_(options) {}

  // --- for the worker thread ---
  /// Connects, reports it, and works until the connection ends or a stop is requested.
  virtual void Run(std::stop_token stop) = 0;
  void Connected();
  void Received(std::unique_ptr<QxNetMessageBase> message);
  /// Replaces the empty buffer with the waiting frames.
  void TakeOutgoing(Outgoing& empty);

  /// The most derived class must call this in its destructor, because the worker uses its members.
  void Join();

  const ProtocolOptions options_;
  const WakeUp wakeUp_;

 private:
  void Work(std::stop_token stop);
  void Post(ConnectionEvent event);

  std::mutex lock_;  // guards the two members below
  Outgoing outgoing_;
  std::vector<ConnectionEvent> events_;

  bool unflushed_ = false;  // main thread only
  bool connected_ = false;  // worker thread only
  std::atomic<bool> ended_ = false;
  std::jthread worker_;
};

}  // namespace corvane
