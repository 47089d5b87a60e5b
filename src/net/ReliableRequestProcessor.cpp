#include "net/ReliableRequestProcessor.h"

#include "engine/files/Files.h"
#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "foundation/TimeTools.h"

namespace corvane {
namespace {

constexpr std::size_t MAX_CONCURRENT_REQUESTS = 3;
constexpr int MAX_RETRIES = 3;
constexpr double RETRY_DELAY_IN_SECS = 3;
constexpr int filesReadInAStep = 5;

std::uint64_t SizeOf(const std::filesystem::path& file) {
  std::error_code error;
  const auto size = std::filesystem::file_size(file, error);
  return error ? 0 : size;
}

}  // namespace

ReliableRequestProcessor::ReliableRequestProcessor(Settings settings)
    : settings_(std::move(settings)),
      folder_(engine::Files::Inside(engine::Files::DataFolder(), settings_.folder)),
      nextBatchTime_(Clock::Seconds() + settings_.batchingDelayInSecs),
      step_(engine::Driver::Current().OnStep(engine::Phase::Update, [this] { Update(); })) {
  for (std::string& name : engine::Files::List(folder_)) {
    bytesKept_ += SizeOf(folder_ / name);
    leftOver_.push_back(std::move(name));
  }
}

ReliableRequestProcessor::~ReliableRequestProcessor() = default;

void ReliableRequestProcessor::Update() {
  StoreIncoming();
  ReadLeftOver();
  CollectFinished();
  if (PauseLogging) return;
  ResendFailed();
  StartNextRequests();
}

void ReliableRequestProcessor::StoreIncoming() {
  std::vector<QueuedRequestInfo> records;
  {
    const std::scoped_lock lock(incoming_->mutex);
    records.swap(incoming_->records);
  }
  for (const QueuedRequestInfo& record : records) {
    RequestInfo info;
    if (!Logger::Guard([&] { info.data = record(); }, Logger::LocalOnly) || info.data.empty()) continue;
    if (bytesKept_ + info.data.size() > settings_.mostBytesKept) continue;
    info.ID =
        "req_" + std::to_string(TimeTools::GetUnixTimeStampUTC(Clock::UtcNow())) + '-' + std::to_string(++lastLogID_);
    // A record that cannot be written is still sent, but a restart loses it.
    const auto write = [&] { engine::Files::Write(folder_ / info.ID, info.data, engine::Files::Flush::No); };
    if (Logger::Guard(write, Logger::LocalOnly)) bytesKept_ += info.data.size();
    waiting_.push_back(std::move(info));
  }
}

void ReliableRequestProcessor::ReadLeftOver() {
  for (int i = 0; i < filesReadInAStep && !leftOver_.empty(); ++i) {
    std::string name = std::move(leftOver_.front());
    leftOver_.pop_front();
    std::optional<std::string> data = engine::Files::Read(folder_ / name);
    if (!data)
      Logger::Error("Failed to load log file " + (folder_ / name).string());
    else if (data->empty())
      DeleteRecord(name);  // the device lost power during writing
    else
      waiting_.push_back({std::move(*data), std::move(name)});
  }
}

void ReliableRequestProcessor::CollectFinished() {
  const auto running = [](const Request& request) { return !request.operation.Reply().IsSet(); };
  const auto finished = std::stable_partition(processing_.begin(), processing_.end(), running);
  std::vector<Request> done(std::make_move_iterator(finished), std::make_move_iterator(processing_.end()));
  processing_.erase(finished, processing_.end());
  for (Request& request : done) {
    const engine::WebReply& reply = request.operation.Reply().Get();
    if (reply.NetworkError() || reply.status >= 500)
      OnFailed(std::move(request));
    else
      for (const std::string& id : request.requestIDs) DeleteRecord(id);
  }
}

void ReliableRequestProcessor::OnFailed(Request request) {
  const engine::WebReply& reply = request.operation.Reply().Get();
  Logger::Error("Failed to send " + settings_.folder + ": " +
                (reply.NetworkError() ? reply.error : "status " + std::to_string(reply.status)));
  request.retryStartTime = Clock::Seconds() + RETRY_DELAY_IN_SECS;
  // After too many tries, its files stay for the next start.
  if (request.timesRetries < MAX_RETRIES) failed_.push_back(std::move(request));
}

void ReliableRequestProcessor::ResendFailed() {
  const double now = Clock::Seconds();
  for (std::size_t i = 0; i < failed_.size() && processing_.size() < MAX_CONCURRENT_REQUESTS;) {
    if (failed_[i].retryStartTime >= now) {
      ++i;
      continue;
    }
    Request request = std::move(failed_[i]);
    failed_.erase(failed_.begin() + static_cast<std::ptrdiff_t>(i));
    ++request.timesRetries;
    Send(std::move(request));
  }
}

void ReliableRequestProcessor::StartNextRequests() {
  if (Clock::Seconds() < nextBatchTime_) return;
  nextBatchTime_ = Clock::Seconds() + settings_.batchingDelayInSecs;
  while (processing_.size() < MAX_CONCURRENT_REQUESTS && !waiting_.empty()) {
    Request request;
    for (std::size_t i = 0; i < settings_.maxBatchSize && !waiting_.empty(); ++i) {
      if (i > 0) request.data += '\n';
      request.data += waiting_.front().data;
      request.requestIDs.push_back(std::move(waiting_.front().ID));
      waiting_.pop_front();
    }
    Send(std::move(request));
  }
}

void ReliableRequestProcessor::Send(Request request) {
  request.operation = engine::Web::Send(MakeRequest(request.data));
  processing_.push_back(std::move(request));
}

void ReliableRequestProcessor::DeleteRecord(const std::string& id) {
  const std::uint64_t size = SizeOf(folder_ / id);
  if (engine::Files::Delete(folder_ / id)) bytesKept_ -= std::min(size, bytesKept_);
}

}  // namespace corvane
