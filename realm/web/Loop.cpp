#include "realm/web/Loop.h"

#include <poll.h>

#include <atomic>
#include <map>
#include <mutex>
#include <vector>

#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "foundation/Socket.h"

namespace corvane::realm {
namespace {

struct Watched {
  short events;
  std::shared_ptr<std::function<void(short)>> ready;
};

}  // namespace

struct Loop::State {
  WakeUp wake;
  std::atomic<bool> stop = false;

  std::mutex lock;
  std::vector<std::function<void()>> posted;  // protected by the mutex; everything else belongs to the loop's thread

  std::map<int, Watched> watched;
  std::multimap<double, std::function<void()>> timers;
};

Loop::Loop() : state_(std::make_unique<State>()) {
  thread_ = std::thread([this] { Run(); });
}

Loop::~Loop() { Stop(); }

void Loop::Stop() {
  if (!thread_.joinable()) return;
  state_->stop = true;
  state_->wake.Signal();
  thread_.join();
  for (const auto& action : state_->posted) Logger::Guard(action);  // another thread may be waiting for it
  state_->posted.clear();
}

bool Loop::Here() const { return !thread_.joinable() || std::this_thread::get_id() == thread_.get_id(); }

void Loop::Post(std::function<void()> action) {
  {
    std::lock_guard guard(state_->lock);
    state_->posted.push_back(std::move(action));
  }
  state_->wake.Signal();
}

void Loop::Watch(int socket, short events, std::function<void(short)> ready) {
  state_->watched[socket] = {events, std::make_shared<std::function<void(short)>>(std::move(ready))};
}

void Loop::Forget(int socket) { state_->watched.erase(socket); }

void Loop::After(double seconds, std::function<void()> action) {
  state_->timers.emplace(Clock::Seconds() + seconds, std::move(action));
}

void Loop::Hurry(double seconds) {
  std::multimap<double, std::function<void()>> sooner;
  for (auto& [due, action] : state_->timers) sooner.emplace(due - seconds, std::move(action));
  state_->timers = std::move(sooner);
}

void Loop::RunDue() {
  State& s = *state_;
  std::vector<std::function<void()>> due;
  {
    std::lock_guard guard(s.lock);
    due.swap(s.posted);
  }
  while (!s.timers.empty() && s.timers.begin()->first <= Clock::Seconds())
    due.push_back(std::move(s.timers.extract(s.timers.begin()).mapped()));
  for (const auto& action : due) Logger::Guard(action);
}

void Loop::Run() {
  State& s = *state_;
  std::vector<pollfd> sockets;
  while (!s.stop) {
    sockets.assign(1, {s.wake.Handle(), POLLIN, 0});
    for (const auto& [socket, watched] : s.watched) sockets.push_back({socket, watched.events, 0});
    // Tests can skip time, which does not wake the thread. Therefore it checks its timers often.
    const int wait = s.timers.empty() ? -1 : s.timers.begin()->first <= Clock::Seconds() ? 0 : 5;
    poll(sockets.data(), sockets.size(), wait);

    s.wake.Clear();
    RunDue();

    for (std::size_t i = 1; i < sockets.size(); ++i) {
      const auto watched = s.watched.find(sockets[i].fd);
      if (sockets[i].revents == 0 || watched == s.watched.end()) continue;
      Logger::Guard([ready = watched->second.ready, events = sockets[i].revents] { (*ready)(events); });
    }
  }
}

}  // namespace corvane::realm
