#include "assets/BundleDownload.h"

#include <algorithm>

#include "assets/Bundle.h"
#include "engine/Background.h"
#include "engine/files/Files.h"
#include "foundation/Clock.h"
#include "foundation/Errors.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"

namespace corvane {

using engine::Files;
using engine::WebReply;

namespace {

constexpr double secondsBetween = 1;
constexpr std::uint64_t largestBundle = 256u << 20;

struct Outcome {
  std::string error;
  bool worthAnotherTry = false;
  std::string homeless = {};  // content of a bundle that could not be stored
};

/// Stores the received data as the bundle or as an unfinished file.
Outcome Keep(const BundleDownload::Order& order, const std::filesystem::path& unfinished, const WebReply& reply) {
  const bool isRest =
      std::ranges::any_of(reply.headers, [](const auto& h) { return EqualsIgnoringCase(h.first, "Content-Range"); });
  const std::string body = isRest ? Files::Read(unfinished).value_or("") + reply.body : reply.body;
  if (reply.NetworkError()) {
    // If this fails, the next attempt starts from the beginning.
    if (!reply.body.empty() && !order.expected.hash.empty())
      Logger::Guard([&] { Files::Write(unfinished, body, Files::Flush::No); });
    return {reply.error, true};
  }
  Files::Delete(unfinished);
  if (!reply.Succeeded()) return {"the server refuses it", reply.status == 416};
  if (!order.expected.hash.empty() && ContentHash(body) != order.expected.hash)
    return {"it is not what it should be", true};
  try {
    Files::Write(order.file, body, Files::Flush::No);
    return {};
  } catch (const engine::StorageError& error) {
    return {error.what(), false, body};
  }
}

}  // namespace

BundleDownload::BundleDownload(Order order) : order_(std::move(order)), unfinished_(order_.file) {
  unfinished_ += unfinished;
  engine::Run(Run(), this);
}

BundleDownload::~BundleDownload() { call_.Abort(); }

float BundleDownload::Progress() const {
  if (error_.IsSet()) return error_.Get().empty() ? 1.0f : 0.0f;
  const auto size = static_cast<float>(order_.expected.bytes);
  return size > 0 ? std::min(static_cast<float>(before_ + call_.BytesReceived()) / size, 1.0f) : call_.Progress();
}

engine::Routine BundleDownload::Run() {
  Outcome outcome{"", true};
  for (int i = 0; i < (isServerSilent ? 1 : 3) && outcome.worthAnotherTry; ++i) {
    if (i > 0) co_await engine::RealSeconds(secondsBetween);
    co_await Ask();
    const auto keep = [order = order_, unfinished = unfinished_, reply = call_.Reply()] {
      try {
        return Keep(order, unfinished, reply.Get());
      } catch (const std::exception& error) {
        return Outcome{error.what()};
      }
    };
    outcome = co_await engine::InBackground(keep);
    const WebReply& reply = call_.Reply().Get();
    if (!outcome.error.empty())
      outcome.error = "Failed downloading bundle " + order_.name + " from " + order_.address + ": " + outcome.error +
                      " - response code " + std::to_string(reply.status) + " bytes downloaded " +
                      std::to_string(reply.body.size());
  }
  homeless_ = std::move(outcome.homeless);
  error_.Set(outcome.error);
}

engine::Routine BundleDownload::Ask() {
  std::error_code none;
  before_ = std::filesystem::exists(unfinished_, none) ? std::filesystem::file_size(unfinished_, none) : 0;
  engine::WebRequest request;
  request.address = order_.address;
  request.timeoutSeconds = 0;
  request.resumeFrom = before_;
  request.largestBody = order_.expected.bytes > 0 ? std::min(order_.expected.bytes, largestBundle) : largestBundle;
  call_ = engine::Web::Send(std::move(request));

  std::uint64_t received = 0;
  double since = asked_ = Clock::Seconds();
  while (!call_.Reply().IsSet()) {
    co_await engine::NextFrame();
    if (call_.BytesReceived() != received) {
      received = call_.BytesReceived();
      since = Clock::Seconds();
    } else if (Clock::Seconds() > since + (isServerSilent ? 4 : 15)) {
      call_.Abort();
    }
  }
}

}  // namespace corvane
