#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/Driver.h"
#include "engine/web/Web.h"

namespace corvane {

/// A durable upload queue. Every record is a file until a server has answered for it, so that it survives a crash or a
/// lost connection; what is left over is sent after the next start. A subclass says where to.
class ReliableRequestProcessor {
 public:
  struct Settings {
    std::string folder;  ///< in the data folder, and for this queue alone
    std::size_t maxBatchSize = 10;
    double batchingDelayInSecs = 3;
    std::uint64_t mostBytesKept = 8u << 20;  ///< records beyond it are dropped
  };
  explicit ReliableRequestProcessor(Settings settings);
  virtual ~ReliableRequestProcessor();
  ReliableRequestProcessor(const ReliableRequestProcessor&) = delete;

  /// Hands a record in, from any thread. Its text is made when it is stored, in a step of the main thread.
  using QueuedRequestInfo = std::function<std::string()>;
  void ProcessRequest(QueuedRequestInfo record) { incoming_->Add(std::move(record)); }

  /// While true, records are stored and nothing is sent.
  bool PauseLogging = false;

 protected:
  /// The request that delivers a batch: its records, one a line.
  virtual engine::WebRequest MakeRequest(const std::string& data) const = 0;

  struct Incoming {
    std::mutex mutex;
    std::vector<QueuedRequestInfo> records;
    void Add(QueuedRequestInfo record) {
      const std::scoped_lock lock(mutex);
      records.push_back(std::move(record));
    }
  };
  /// For whoever may still hand in records while the queue ends.
  const std::shared_ptr<Incoming>& GetIncoming() const { return incoming_; }
  /// For the destructors of subclasses, which alone can still make texts of what came last.
  void StoreIncoming();

 private:
  struct RequestInfo {
    std::string data;
    std::string ID;  // also the file's name
  };
  struct Request {
    std::string data;
    std::vector<std::string> requestIDs;
    engine::WebCall operation;
    int timesRetries = 0;
    double retryStartTime = 0;
  };

  void Update();
  void ReadLeftOver();
  void CollectFinished();
  void OnFailed(Request request);
  void ResendFailed();
  void StartNextRequests();
  void Send(Request request);
  void DeleteRecord(const std::string& id);

  const Settings settings_;
  const std::filesystem::path folder_;
  const std::shared_ptr<Incoming> incoming_ = std::make_shared<Incoming>();
  std::deque<std::string> leftOver_;  // names of files from earlier runs that are still to be read
  std::deque<RequestInfo> waiting_;
  std::vector<Request> processing_;
  std::vector<Request> failed_;
  std::uint64_t bytesKept_ = 0;
  double nextBatchTime_;
  std::int32_t lastLogID_ = 0;
  engine::StepHold step_;
};

}  // namespace corvane
