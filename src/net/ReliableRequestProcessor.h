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

/// A durable upload queue. Each record stays in a file until a server has received it, so it survives crashes and lost
/// connections. Remaining records are sent after the next start. Derived classes define the request.
class ReliableRequestProcessor {
 public:
  struct Settings {
    std::string folder;  ///< folder inside the data folder, used only by this queue
    std::size_t maxBatchSize = 10;
    double batchingDelayInSecs = 3;
    std::uint64_t mostBytesKept = 8u << 20;  ///< further records are dropped
  };
  explicit ReliableRequestProcessor(Settings settings);
  virtual ~ReliableRequestProcessor();
  ReliableRequestProcessor(const ReliableRequestProcessor&) = delete;

  /// Adds a record from any thread. The main thread later calls the function for its text.
  using QueuedRequestInfo = std::function<std::string()>;
  void ProcessRequest(QueuedRequestInfo record) { incoming_->Add(std::move(record)); }

  /// While true, records are stored but not sent.
  bool PauseLogging = false;

 protected:
  /// Creates the request for a batch, which has one record per line.
  virtual engine::WebRequest MakeRequest(const std::string& data) const = 0;

  struct Incoming {
    std::mutex mutex;
    std::vector<QueuedRequestInfo> records;
    void Add(QueuedRequestInfo record) {
      const std::scoped_lock lock(mutex);
      records.push_back(std::move(record));
    }
  };
  /// For code that may add records while the queue is destroyed.
  const std::shared_ptr<Incoming>& GetIncoming() const { return incoming_; }
  /// Must be called by the destructors of derived classes whose records need their members.
  void StoreIncoming();

 private:
  struct RequestInfo {
    std::string data;
    std::string ID;  // also the file name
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
  std::deque<std::string> leftOver_;  // files of earlier runs, not yet read
  std::deque<RequestInfo> waiting_;
  std::vector<Request> processing_;
  std::vector<Request> failed_;
  std::uint64_t bytesKept_ = 0;
  double nextBatchTime_;
  std::int32_t lastLogID_ = 0;
  engine::StepHold step_;
};

}  // namespace corvane
