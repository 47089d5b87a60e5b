#include "engine/web/Web.h"

#include <mutex>
#include <thread>

#include "engine/Driver.h"
#include "engine/web/Transfer.h"
#include "foundation/Clock.h"

namespace engine {
namespace {

using Call = std::shared_ptr<WebCall::State>;

/// The thread for all web requests. It runs from the first request until the process ends.
class Worker {
 public:
  static Worker& Current() {
    static Worker worker;
    return worker;
  }

  void Add(Call call) {
    {
      const std::scoped_lock lock(mutex_);
      incoming_.push_back(std::move(call));
    }
    Wake();
  }
  void Wake() { curl_multi_wakeup(multi_); }

 private:
  Worker() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
    thread_ = std::thread([this] { Run(); });
  }
  ~Worker() {
    ended_ = true;
    Wake();
    thread_.join();
    for (const Call& call : running_) Release(call);
    curl_multi_cleanup(multi_);
  }

  void Run() {
    while (!ended_) {
      for (const Call& call : TakeIncoming()) Start(call);
      int left = 0;
      curl_multi_perform(multi_, &left);
      while (const CURLMsg* message = curl_multi_info_read(multi_, &left))
        if (message->msg == CURLMSG_DONE) OnDone(message->easy_handle, message->data.result);
      for (const Call& call : std::vector(running_))
        if (const char* reason = call->stopped) End(call, reason);
      curl_multi_poll(multi_, nullptr, 0, 60'000, nullptr);
    }
  }

  std::vector<Call> TakeIncoming() {
    const std::scoped_lock lock(mutex_);
    return std::exchange(incoming_, {});
  }

  void Start(const Call& call) {
    if (std::string refusal = call->Prepare(); !refusal.empty()) return HandOver(call, std::move(refusal));
    curl_multi_add_handle(multi_, call->handle.get());
    running_.push_back(call);
  }

  void OnDone(CURL* handle, CURLcode result) {
    const auto call = *std::ranges::find(running_, handle, [](const Call& c) { return c->handle.get(); });
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    if (result == CURLE_OK) call->reply.status = static_cast<int>(status);
    End(call, result == CURLE_OK ? "" : curl_easy_strerror(result));
  }

  void End(const Call& call, std::string error) {
    Release(call);
    std::erase(running_, call);
    HandOver(call, std::move(error));
  }

  void Release(const Call& call) {
    curl_multi_remove_handle(multi_, call->handle.get());
    call->handle.reset();
  }

  static void HandOver(const Call& call, std::string error) {
    if (call->reply.error.empty()) call->reply.error = std::move(error);
    Driver::Post([call] {
      const auto outside = std::exchange(call->outside, std::nullopt);
      const auto whenDone = std::exchange(call->whenDone, nullptr);
      call->answer.Set(std::move(call->reply));
      if (whenDone) whenDone(call->answer.Get());
    });
  }

  CURLM* multi_ = nullptr;
  std::mutex mutex_;  // guards the member below
  std::vector<Call> incoming_;
  std::vector<Call> running_;
  std::atomic<bool> ended_ = false;
  std::thread thread_;
};

/// Tests can advance the clock, so the main thread checks the time limits.
Routine StopWhenLate(Call call) {
  const double deadline = corvane::Clock::Seconds() + call->request.timeoutSeconds;
  const auto ended = [call, deadline] { return call->answer.IsSet() || corvane::Clock::Seconds() >= deadline; };
  co_await Until(ended);
  if (!call->answer.IsSet()) call->Stop("The request timed out");
}

}  // namespace

float WebCall::Progress() const {
  if (reply_.IsSet()) return reply_.Get().NetworkError() ? 0.0f : 1.0f;
  const std::uint64_t expected = state_ ? state_->expected.load() : 0;
  return expected ? static_cast<float>(state_->received) / static_cast<float>(expected) : 0.0f;
}

std::uint64_t WebCall::BytesReceived() const { return state_ ? state_->received.load() : 0; }

void WebCall::Abort() {
  if (state_ && !reply_.IsSet()) state_->Stop("The request was aborted");
}

void WebCall::State::Stop(const char* reason) {
  stopped = reason;
  outside.emplace();  // the answer will arrive soon
  Worker::Current().Wake();
}

WebCall Web::Send(WebRequest request) { return Send(std::move(request), nullptr); }

WebCall Web::Send(WebRequest request, std::function<void(const WebReply&)> whenDone) {
  WebCall call;
  call.state_ = std::make_shared<WebCall::State>();
  call.state_->answer = call.reply_;
  call.state_->request = std::move(request);
  call.state_->whenDone = std::move(whenDone);
  call.state_->outside.emplace();
  if (call.state_->request.timeoutSeconds > 0) Run(StopWhenLate(call.state_));
  Worker::Current().Add(call.state_);
  return call;
}

std::string Escaped(std::string_view text) {
  constexpr char digits[] = "0123456789ABCDEF";
  std::string escaped;
  for (const char letter : text) {
    const bool isPlain = (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
                         (letter >= '0' && letter <= '9') || std::string_view("-_.~").find(letter) != std::string::npos;
    const auto byte = static_cast<unsigned char>(letter);
    escaped += isPlain ? std::string(1, letter) : std::string{'%', digits[byte >> 4], digits[byte & 15]};
  }
  return escaped;
}

}  // namespace engine
