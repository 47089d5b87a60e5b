#include "net/ProtocolBase.h"

#include <algorithm>
#include <random>
#include <system_error>

#include "engine/files/Preferences.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "net/NativeENetProtocol.h"
#include "net/TCPProtocol.h"

namespace corvane {
namespace {

constexpr std::string_view MinLatency = "MinArtificialLatency", MaxLatency = "MaxArtificialLatency";
std::atomic<ProtocolBase::ArtificialLatency> latency{};

double Delay() {
  const auto [min, max] = latency.load();
  if (max <= 0) return 0;
  thread_local std::minstd_rand random{std::random_device{}()};
  return std::uniform_real_distribution<double>(min, std::max(min, max))(random);
}

}  // namespace

std::unique_ptr<ProtocolBase> ProtocolBase::Open(const ProtocolOptions& options) {
  std::unique_ptr<ProtocolBase> protocol;
  if (options.ProtocolType == ProtocolType::ENet)
    protocol = std::make_unique<NativeENetProtocol>(options);
  else
    protocol = std::make_unique<TCPProtocol>(options);

  try {
    protocol->worker_ = std::jthread([&self = *protocol](std::stop_token stop) { self.Work(stop); });
  } catch (const std::system_error& error) {
    Logger::Exception(error, "Cannot start the connection's thread");
    protocol->Post({ConnectionEvent::Kind::ConnectionFailed});
    protocol->ended_ = true;
  }
  return protocol;
}

void ProtocolBase::SendBytes(std::span<const std::uint8_t> frame) {
  const std::scoped_lock lock(lock_);
  outgoing_.bytes.insert(outgoing_.bytes.end(), frame.begin(), frame.end());
  outgoing_.ends.push_back(outgoing_.bytes.size());
  unflushed_ = true;
}

void ProtocolBase::Flush() {
  if (unflushed_) wakeUp_.Signal();
  unflushed_ = false;
}

std::vector<ConnectionEvent> ProtocolBase::TakeEvents() {
  const std::scoped_lock lock(lock_);
  const double now = Clock::Seconds();
  const auto later = std::ranges::find_if(events_, [now](const ConnectionEvent& event) { return event.due > now; });
  std::vector<ConnectionEvent> taken(std::make_move_iterator(events_.begin()), std::make_move_iterator(later));
  events_.erase(events_.begin(), later);
  return taken;
}

void ProtocolBase::Close() {
  worker_.request_stop();
  wakeUp_.Signal();
}

void ProtocolBase::Join() {
  Close();
  if (worker_.joinable()) worker_.join();
}

void ProtocolBase::Work(std::stop_token stop) {
  // The main thread must be notified of every end of the worker, including errors.
  Logger::Guard([&] { Run(stop); }, Logger::LocalOnly);
  Post({connected_ ? ConnectionEvent::Kind::Disconnected : ConnectionEvent::Kind::ConnectionFailed});
  ended_ = true;
}

void ProtocolBase::Connected() {
  connected_ = true;
  Post({ConnectionEvent::Kind::Connected});
}

void ProtocolBase::Received(std::unique_ptr<QxNetMessageBase> message) {
  Post({ConnectionEvent::Kind::Received, std::move(message)});
}

void ProtocolBase::TakeOutgoing(Outgoing& empty) {
  const std::scoped_lock lock(lock_);
  std::swap(outgoing_, empty);
}

void ProtocolBase::Post(ConnectionEvent event) {
  if (const double delay = Delay(); delay > 0) event.due = Clock::Seconds() + delay;
  const std::scoped_lock lock(lock_);
  events_.push_back(std::move(event));
}

void ProtocolBase::SetArtificialLatency(ArtificialLatency value) {
  latency = value;
  engine::Preferences::SetFloat(MinLatency, value.min);
  engine::Preferences::SetFloat(MaxLatency, value.max);
}

void ProtocolBase::LoadArtificialLatenciesFromPlayerPrefs() {
  latency = {engine::Preferences::GetFloat(MinLatency), engine::Preferences::GetFloat(MaxLatency)};
}

}  // namespace corvane
