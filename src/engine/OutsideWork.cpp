/*
 * Keeps a locked list of the pending answers, each with the real time that may still be spent
 * waiting for it. An OutsideWork adds an entry, its last copy removes it and wakes the waiting
 * threads, and Await uses up the time of all entries together.
 */
#include <chrono>
#include <condition_variable>
#include <mutex>

#include "engine/Routine.h"
#include "engine/StopAwaiting.h"

namespace engine {
namespace {

struct Register {
  std::mutex mutex;
  std::condition_variable changed;
  std::vector<double*> patience;  // remaining waiting time of each, in real seconds
};
// Never destroyed, because worker threads may outlive static objects.
Register& TheRegister() {
  static auto& instance = *new Register;
  return instance;
}

}  // namespace

OutsideWork::OutsideWork() {
  auto* patience = new double(0.5);
  Register& all = TheRegister();
  const std::lock_guard lock(all.mutex);
  all.patience.push_back(patience);
  hold_ = std::shared_ptr<void>(patience, [&all](void* done) {
    {
      const std::lock_guard lock(all.mutex);
      std::erase(all.patience, done);
    }
    all.changed.notify_all();
    // Deleted only after its removal from the list, so that Await and StopAwaiting cannot write to
    // freed memory.
    delete static_cast<double*>(done);
  });
}

int OutsideWork::Pending() {
  const std::lock_guard lock(TheRegister().mutex);
  return static_cast<int>(TheRegister().patience.size());
}

void StopAwaiting() {
  Register& all = TheRegister();
  const std::lock_guard lock(all.mutex);
  // The entries stay and still count in Pending(), but Await no longer waits for them.
  for (double* left : all.patience) *left = 0;
  all.changed.notify_all();
}

void OutsideWork::AwaitOne(double seconds) {
  Register& all = TheRegister();
  std::unique_lock lock(all.mutex);
  if (!all.patience.empty()) all.changed.wait_for(lock, std::chrono::duration<double>(seconds));
}

bool OutsideWork::Await(double seconds) {
  using Clock = std::chrono::steady_clock;
  Register& all = TheRegister();
  std::unique_lock lock(all.mutex);
  if (std::none_of(all.patience.begin(), all.patience.end(), [](const double* left) { return *left > 0; }))
    return false;
  const auto start = Clock::now();
  all.changed.wait_for(lock, std::chrono::duration<double>(seconds));
  // On a busy machine this thread may wake up late, which must not count as waiting time.
  const double waited = std::min(seconds, std::chrono::duration<double>(Clock::now() - start).count());
  // An entry starts with 0.5 seconds, so full waits of 0.002 use it up after about 250 calls.
  for (double* left : all.patience) *left -= waited;
  return true;
}

}  // namespace engine
