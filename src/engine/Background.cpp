/*
 * Runs slow work on a small pool of threads and reports its end on the main thread.
 * RunInBackground queues a job, a worker takes the oldest one, runs it without holding the lock,
 * and posts its done function through the Driver.
 */
#include "engine/Background.h"

#include <SDL_thread.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/Driver.h"

namespace engine::detail {
namespace {

struct Job {
  std::function<void()> work;
  std::function<void()> done;
  OutsideWork outside;
};

/// Threads that start with the first job and run until the process ends.
class Workers {
 public:
  Workers() {
    // hardware_concurrency may return 0 if the number is unknown, which the clamp turns into 2
    // threads.
    for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 2u, 8u); ++i)
      threads_.emplace_back([this](const std::stop_token& stop) { Run(stop); });
  }

  void Add(Job job) {
    {
      const std::lock_guard lock(mutex_);
      jobs_.push_back(std::move(job));
    }
    arrived_.notify_one();
  }

 private:
  void Run(const std::stop_token& stop) {
    // The wait returns false only if a stop is requested and the queue is empty, so waiting jobs
    // are still run first.
    for (std::unique_lock lock(mutex_); arrived_.wait(lock, stop, [this] { return !jobs_.empty(); }); lock.lock()) {
      Job job = std::move(jobs_.front());
      jobs_.pop_front();
      lock.unlock();
      job.work();
      job.work = nullptr;  // destroy the captured data here, not on the main thread
      Driver::Post([job = std::move(job)] { job.done(); });
    }
    SDL_TLSCleanup();
  }

  std::mutex mutex_;
  std::condition_variable_any arrived_;
  std::deque<Job> jobs_;
  // Must stay the last member: the threads use the others, so they have to start after them and be
  // joined before them.
  std::vector<std::jthread> threads_;
};

}  // namespace

void RunInBackground(std::function<void()> work, std::function<void()> done) {
  static Workers workers;
  workers.Add({std::move(work), std::move(done), {}});
}

}  // namespace engine::detail
