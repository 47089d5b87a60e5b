/*
 * Keeps a chat connection on a worker thread and lets the main thread poll it. Bytes from TcpLine
 * go through XmppSession on the worker, and Answer moves the resulting output and stanzas into
 * members guarded by lock_. The main thread adds output with Send, collects stanzas and state with
 * Take, and keeps its own copy of the state, which changes only in Poll and Close. Errors end the
 * worker as exceptions, and Poll then sees Ended.
 */
#include "net/XmppClient.h"

#include <mutex>
#include <thread>

#include "engine/Routine.h"
#include "foundation/Clock.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "net/Sockets.h"
#include "net/TcpLine.h"
#include "net/XmppSession.h"

namespace corvane {
namespace {

constexpr std::chrono::seconds ConnectTime{5};
constexpr double OpeningSeconds = 15;  // time limit for connecting and logging in

}  // namespace

class XmppClient::Worker {
 public:
  explicit Worker(Login login) : session_(login) {
    thread_ = std::jthread([this, host = std::move(login.host), port = login.port](std::stop_token stop) {
      // An exception that left the thread function would end the whole program. After a requested
      // stop, errors are not worth a warning.
      try {
        Run(host, port, stop);
      } catch (const std::exception& error) {
        if (!stop.stop_requested()) Logger::Warning(std::string("The chat is not connected: ") + error.what());
      }
      const std::scoped_lock lock(lock_);
      state_ = State::Ended;
      opening_.reset();
    });
  }
  ~Worker() { Close(); }

  void Close() {
    // The stop request alone would not end a waiting poll, so the signal follows it.
    thread_.request_stop();
    wakeUp_.Signal();
  }
  void Send(std::string_view text) {
    const std::scoped_lock lock(lock_);
    outgoing_.insert(outgoing_.end(), text.begin(), text.end());
    wakeUp_.Signal();
  }
  State Take(std::vector<XmppStanza>& stanzas) {
    // State and stanzas are taken under one lock, so Ended arrives together with the last stanzas.
    // The given vector must be empty, because its content is swapped in.
    const std::scoped_lock lock(lock_);
    std::swap(stanzas, stanzas_);
    return state_;
  }

 private:
  void Run(const std::string& host, std::int32_t port, const std::stop_token& stop) {
    const auto take = [this](TcpLine::Bytes& empty) {
      const std::scoped_lock lock(lock_);
      std::swap(empty, outgoing_);
    };
    TcpLine line(ConnectTo(host, port, In(ConnectTime), stop), true, {take, [this](auto bytes) {
                                                                        Read(bytes);
                                                                        return true;
                                                                      }});
    // Queues the session's opening bytes. This needs no signal, since Serve asks for waiting data
    // before it first waits, and again after received data.
    Answer();
    line.Serve(wakeUp_, stop);
  }

  void Read(std::span<const std::uint8_t> bytes) {
    session_.Read({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    Answer();
  }

  /// Sends the session's output and passes on its events.
  void Answer() {
    const std::scoped_lock lock(lock_);
    outgoing_.insert(outgoing_.end(), session_.toSend.begin(), session_.toSend.end());
    session_.toSend.clear();
    std::ranges::move(session_.stanzas, std::back_inserter(stanzas_));
    session_.stanzas.clear();
    if (!session_.IsActive()) return;
    state_ = State::Active;
    opening_.reset();
  }

  XmppSession session_;  // only used by the worker
  const WakeUp wakeUp_;

  std::mutex lock_;  // guards the four members below
  TcpLine::Bytes outgoing_;
  std::vector<XmppStanza> stanzas_;
  State state_ = State::Opening;
  // Held until the login is complete or the thread ends.
  std::optional<engine::OutsideWork> opening_{std::in_place};

  // Must stay last: it is destroyed first and joins the thread while the members used there still
  // exist.
  std::jthread thread_;
};

XmppClient::XmppClient(Login login)
    : worker_(std::make_unique<Worker>(std::move(login))), giveUp_(Clock::Seconds() + OpeningSeconds) {}

XmppClient::~XmppClient() { Close(); }

XmppClient::State XmppClient::GetState() const { return state_; }

void XmppClient::Poll(const std::function<void(const XmppStanza&)>& take) {
  if (state_ == State::Ended) return;
  std::vector<XmppStanza> stanzas;
  state_ = worker_->Take(stanzas);
  if (state_ == State::Opening && Clock::Seconds() > giveUp_) {
    Logger::Warning("The chat server does not answer.");
    worker_->Close();
    state_ = State::Ended;
  }
  // Uses only the local list, so the loop can go on even if the client is gone.
  for (const XmppStanza& stanza : stanzas) take(stanza);
}

void XmppClient::Close() {
  // Must precede the stop, after which Serve still sends what is waiting. Ended then keeps a
  // second call, such as the destructor's, from sending this again.
  if (state_ == State::Active) worker_->Send("<presence type='unavailable'/></stream:stream>");
  worker_->Close();
  state_ = State::Ended;
}

void XmppClient::Say(const XmlElement& element) {
  if (state_ == State::Active) worker_->Send(element.ToXml(xmpp::Client));
}

void XmppClient::SendMessage(const std::string& to, const std::string& body, XmppStanza::Type type) {
  // Types other than GroupChat are sent as normal.
  const char* name = type == XmppStanza::Type::GroupChat ? "groupchat" : "normal";
  Say({"message", {}, {{"to", to}, {"type", name}}, {}, {{"body", {}, {}, body}}});
}

void XmppClient::EnterRoom(const std::string& room, const std::string& nickname, std::int32_t history, DateTime since) {
  const XmlElement wanted{"history", {}, {{"maxstanzas", std::to_string(history)}, {"since", xmpp::ToStamp(since)}}};
  // The address carries the wanted nickname: "lobby@chat" and "Ann" give "lobby@chat/Ann".
  Say({"presence", {}, {{"to", room + "/" + nickname}}, {}, {{"x", std::string(xmpp::Rooms), {}, {}, {wanted}}}});
}

void XmppClient::LeaveRoom(const std::string& room, const std::string& nickname) {
  Say({"presence", {}, {{"to", room + "/" + nickname}, {"type", "unavailable"}}});
}

}  // namespace corvane
