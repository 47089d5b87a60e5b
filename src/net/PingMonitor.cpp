#include "net/PingMonitor.h"

#include "foundation/Clock.h"
#include "net/CommsManager.h"
#include "protocol/performance.h"

namespace corvane {

PingMonitor::PingMonitor() {
  focus_ = engine::Driver::Current().OnFocus([this](bool focused) {
    routine_.Stop();
    if (!focused)
      skipNext_ = true;
    else if (started_)
      routine_ = engine::Run(Measure(), this);
  });
}

void PingMonitor::Start(Settings settings) {
  Stop();
  settings_ = std::move(settings);
  started_ = true;
  routine_ = engine::Run(Measure(), this);
}

void PingMonitor::Stop() {
  started_ = false;
  routine_.Stop();
}

engine::Routine PingMonitor::Measure() {
  CommsManager& comms = CommsManager::Instance();
  while (true) {
    co_await engine::Seconds(settings_.delay);
    if (!comms.IsConnected()) continue;  // during a reconnect a ping would measure the waiting time
    const bool counts = !std::exchange(skipNext_, false);
    const double start = Clock::Seconds();
    const auto reply = co_await comms.Request(QxPerformance_PingRequest(),
                                              {.shield = TapShieldType::None, .timeout = settings_.tolerance});
    if (!reply || !counts) continue;
    responseTimes_.push_back(static_cast<float>(Clock::Seconds() - start));
    if (responseTimes_.size() < static_cast<std::size_t>(settings_.sampleCount)) continue;
    QxPerformance_ReportAveragePingTime report;
    report.pings = std::exchange(responseTimes_, {});
    report.clientRegion = settings_.clientRegion;
    comms.SendServerMessage(std::move(report));
  }
}

}  // namespace corvane
