// Opens every screen and dialog as somebody who owns more than most, round after round. Prints which of them take long,
// in processor time of the main thread, and what memory the program holds. In a window that includes the display's
// painting.
//
//   bench_every_screen [ROUNDS [window] [KEY]...]
#include <malloc.h>
#include <time.h>

#include <cstdio>
#include <map>

#include "app/RealmProcess.h"
#include "app/Screens.h"
#include "app/Tour.h"
#include "engine/Driver.h"
#include "engine/device/Device.h"
#include "engine/device/MemoryUsage.h"
#include "engine/drawing/Display.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "session/BuildConfig.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/Examples.h"

namespace corvane {
namespace {

/// Puts copies of the list's records before them, so that there are about that many.
void Multiply(std::string& player, std::string_view list, std::size_t wanted) {
  const std::string head = '"' + std::string(list) + "\": [";
  const std::size_t begin = player.find(head) + head.size();
  const std::string records = player.substr(begin, player.find(']', begin) - begin);
  const auto count = static_cast<std::size_t>(std::ranges::count(records, '{'));
  for (std::size_t i = count; i + count <= wanted; i += count) player.insert(begin, records + ',');
}

/// In milliseconds.
double Now(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
}

double WorkOf(const std::function<void()>& action) {
  const double before = Now(CLOCK_THREAD_CPUTIME_ID);
  action();
  return Now(CLOCK_THREAD_CPUTIME_ID) - before;
}

struct Work {
  double opening = 0;      ///< with its first step
  double longestStep = 0;  ///< of those that follow, while its pictures arrive
};

Work Open(const std::string& key) {
  engine::Driver& driver = engine::Driver::Current();
  Work work;
  work.opening = WorkOf([&] {
    Examples::Open(key);
    driver.Step();
  });
  for (int quiet = 0, i = 0; quiet < 5 && i < 100; ++i) {
    work.longestStep = std::max(work.longestStep, WorkOf([&] { driver.Step(); }));
    quiet = engine::OutsideWork::Pending() > 0 ? 0 : quiet + 1;
    engine::OutsideWork::AwaitOne(0.05);
  }
  driver.GetDisplay().Picture();
  return work;
}

void Run(int rounds, bool inWindow, std::vector<std::string> keys) {
  engine::TemporaryFolder folder;
  std::string player = engine::Files::Read("realm/players/experienced.json").value();
  Multiply(player, "heroes", 310);
  Multiply(player, "equipment", 1000);
  Multiply(player, "jewels", 2000);
  engine::Files::Write(folder / "player.json", player);
  const RealmProcess realm(folder / "player.json");
  engine::Driver driver({.offScreen = !inWindow});
  for (const std::string& setting : realm.Settings()) BuildConfig::Set(setting);
  engine::Device::SetConnection(engine::Reachability::LocalNetwork);
  BuildConfig::DisableTutorial();
  const Screens screens("LoginScreen");
  const double firstStep = WorkOf([&] { driver.Step(); });
  const double shown = Now(CLOCK_PROCESS_CPUTIME_ID);
  std::printf("start to login screen: %.0f ms of work of all threads, of which %.1f the first step\n", shown,
              firstStep);
  AwaitLogin();
  driver.RunFor(1);
  std::printf("login to map: %.0f ms\n", Now(CLOCK_PROCESS_CPUTIME_ID) - shown);
  driver.RunFor(3);

  if (keys.empty()) keys = Screens::Keys();
  std::map<std::string, Work> first, later;
  for (int round = 1; round <= rounds; ++round) {
    for (const std::string& key : keys) {
      if (key == "LoginScreen") continue;
      const Work work = Open(key);
      first.try_emplace(key, work);
      if (round > 1) {
        Work& best = later.try_emplace(key, work).first->second;
        best = {std::min(best.opening, work.opening), std::min(best.longestStep, work.longestStep)};
      }
      auto& director = CorvaneScreenDirector::Director();
      director.PopSystemDialog();
      director.ReplaceRootScreenWithKey("WorldMap");
      driver.RunFor(0.5);
    }
    driver.RunFor(3);
    const struct mallinfo2 heap = mallinfo2();
    std::printf("round %d: %.1f MB, of which %.1f in use\n", round, double(engine::GetSystemMemoryUsage()->usedMegs),
                double(heap.uordblks + heap.hblkhd) / (1 << 20));
    std::fflush(stdout);
  }
  std::printf("%-44s first: opens, longest step   later: opens, longest step (ms)\n", "");
  for (const auto& [key, work] : first) {
    const Work again = later.contains(key) ? later[key] : Work();
    if (work.opening < 10 && work.longestStep < 10 && again.opening < 5 && again.longestStep < 5) continue;
    std::printf("%-44s%12.1f%14.1f%18.1f%14.1f\n", key.c_str(), work.opening, work.longestStep, again.opening,
                again.longestStep);
  }
}

}  // namespace
}  // namespace corvane

int main(int count, char** arguments) {
  mallopt(M_ARENA_MAX, 2);  // as the client does
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  std::vector<std::string> words(arguments + 1, arguments + count);
  const int rounds = words.empty() ? 3 : std::atoi(words[0].c_str());
  if (!words.empty()) words.erase(words.begin());
  const bool inWindow = std::erase(words, "window") > 0;
  corvane::Run(rounds, inWindow, std::move(words));
}
