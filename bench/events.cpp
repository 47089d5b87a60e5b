// Fires events, compared with calling the same functions in a loop.
#include <benchmark/benchmark.h>

#include "foundation/EventManager.h"

namespace {

using namespace corvane;

struct TickMessage : EventManagerEvent {
  int amount = 1;
};
/// An event without listeners, which is the usual case while a screen is closed.
struct UnheardMessage : EventManagerEvent {};

void CallInALoop(benchmark::State& state) {
  int sum = 0;
  // All copies of the function add to the same `sum`, as the listeners in `Fire` do, so that both
  // benchmarks do equal work per call.
  std::vector<std::function<void(const TickMessage&)>> listeners(
      static_cast<std::size_t>(state.range(0)), [&sum](const TickMessage& tick) { sum += tick.amount; });
  const TickMessage tick;
  for (auto _ : state)
    for (const auto& listener : listeners) listener(tick);
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(CallInALoop)->Arg(1)->Arg(20);

void Fire(benchmark::State& state) {
  int sum = 0;
  // Holds the subscriptions during the loop. It is declared after `sum` and so destroyed before
  // it, and no listener is left with a dangling reference.
  std::vector<Subscription> subscriptions;
  for (std::int64_t i = 0; i < state.range(0); ++i)
    subscriptions.push_back(EventManager::Listen<TickMessage>([&sum](const TickMessage& tick) { sum += tick.amount; }));
  const TickMessage tick;
  for (auto _ : state) EventManager::Fire(tick);
  // Uses the sum, so that the compiler cannot remove the additions.
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(Fire)->Arg(1)->Arg(20);

void FireUnheard(benchmark::State& state) {
  const UnheardMessage message;
  for (auto _ : state) EventManager::Fire(message);
}
BENCHMARK(FireUnheard);

void SubscribeAndCancel(benchmark::State& state) {
  // The returned subscription is a temporary and ends with the statement, so each iteration
  // measures both subscribing and cancelling.
  for (auto _ : state) benchmark::DoNotOptimize(EventManager::Listen<TickMessage>([](const TickMessage&) {}));
}
BENCHMARK(SubscribeAndCancel);

}  // namespace
