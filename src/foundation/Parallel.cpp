/*
 * Threads share one atomic counter, and each takes the next job index until none is left.
 */
#include "foundation/Parallel.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace corvane {

void RunParallel(std::span<const std::function<void()>> jobs) {
  std::atomic<std::size_t> next = 0;
  const auto work = [&] {
    for (std::size_t i; (i = next++) < jobs.size();) jobs[i]();
  };
  std::vector<std::jthread> others(std::min<std::size_t>(jobs.size(), std::thread::hardware_concurrency()));
  // The calling thread takes the place of one. The others are joined on return, before the counter
  // they use is destroyed.
  if (!others.empty()) others.pop_back();
  for (std::jthread& other : others) other = std::jthread(work);
  work();
}

}  // namespace corvane
