#include "net/ServerLatencyProbe.h"

#include <atomic>
#include <thread>

#include "foundation/Logger.h"
#include "net/Sockets.h"

namespace corvane {
namespace {

using std::chrono::milliseconds;

struct Candidate {
  std::string host;
  std::atomic<std::int64_t> connectTime = -1;  // milliseconds; -1 if unreachable
  std::atomic<bool> done = false;
};

void Measure(Candidate& candidate) {
  Logger::Log("Connecting to " + candidate.host);
  try {
    const Deadline deadline = In(std::chrono::seconds(3));
    // The first connection also includes the name look-up and routing.
    ConnectTo(candidate.host, ServerLatencyProbe::Port, deadline, {});
    const auto start = std::chrono::steady_clock::now();
    ConnectTo(candidate.host, ServerLatencyProbe::Port, deadline, {});
    const auto time = std::chrono::steady_clock::now() - start;
    candidate.connectTime = std::chrono::duration_cast<milliseconds>(time).count();
    Logger::Log("Connect time for " + candidate.host + ": " + std::to_string(candidate.connectTime));
  } catch (const std::exception& error) {
    Logger::Warning("Unable to connect to " + candidate.host + ": " + error.what());
  }
  candidate.done = true;
}

}  // namespace

engine::Routine ServerLatencyProbe::Run(JsonObject& gameLaunchResult) {
  const JsonArray* hosts = gameLaunchResult.FindArray("gameServerHosts");
  if (!hosts) {
    Logger::Log("Game server candidate list not received.");
    co_return;
  }
  Logger::Log("Game server candidate list received, has " + std::to_string(hosts->Size()) + " element(s).");

  std::vector<std::shared_ptr<Candidate>> candidates;
  for (const JsonValue& host : *hosts) {
    const auto candidate = candidates.emplace_back(std::make_shared<Candidate>());
    candidate->host = host.ToOr<std::string>("");
    // Detached, because a cancelled login must not wait for it.
    std::thread([candidate, awaited = engine::OutsideWork()] { Measure(*candidate); }).detach();
  }

  const Candidate* nearest = nullptr;
  for (const auto& candidate : candidates) {
    co_await engine::Until([&] { return candidate->done.load(); });
    if (candidate->connectTime >= 0 && (!nearest || candidate->connectTime < nearest->connectTime))
      nearest = candidate.get();
  }
  if (nearest) gameLaunchResult.Put("gameServerHost", nearest->host);
  Logger::Log("Will connect to " + gameLaunchResult.GetOr("gameServerHost", ""));
}

}  // namespace corvane
