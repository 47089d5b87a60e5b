// Simulates a player with a large account in several rounds. Opens all screens and dialogs, scrolls their lists, chats
// and fights. Thirteen rounds take about an hour. Prints memory usage and slow screens, in processor time of the main
// thread. With `window` this includes drawing.
//
// Start it in the project's folder, because it reads the player from there.
//
//   bench_every_screen [ROUNDS [window] [KEY]...]
#include <malloc.h>
#include <time.h>

#include <cstdio>
#include <map>

#include "account/ClientAccountData.h"
#include "app/RealmProcess.h"
#include "app/Screens.h"
#include "app/Tour.h"
#include "battle/flow/MissionInstance.h"
#include "battle/flow/MissionManager.h"
#include "battle/units/Character.h"
#include "engine/Driver.h"
#include "engine/device/Device.h"
#include "engine/device/MemoryUsage.h"
#include "engine/drawing/Display.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Touch.h"
#include "features/chat/ChatManager.h"
#include "features/worldmap/nodes/NodeBattle.h"
#include "session/BuildConfig.h"
#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/Examples.h"
#include "ui/screens/ScreenDialogController.h"

namespace corvane {
namespace {

/// Duplicates the records of a list until there are about `wanted`.
void Multiply(std::string& player, std::string_view list, std::size_t wanted) {
  // The list must appear in the text as its quoted name, a colon, one space and an opening
  // bracket, because the insert position is derived from exactly this spelling.
  const std::string head = '"' + std::string(list) + "\": [";
  const std::size_t begin = player.find(head) + head.size();
  // The records end at the first closing bracket, so they must not contain lists themselves.
  const std::string records = player.substr(begin, player.find(']', begin) - begin);
  const auto count = static_cast<std::size_t>(std::ranges::count(records, '{'));
  // Each pass inserts the whole original block again, so the total is the largest multiple of the
  // original count that does not exceed `wanted`. With 40 records and 310 wanted, six copies bring
  // the list to 280, because a seventh would make 320. The list needs at least one record, since
  // its count is the step of the loop. Copies are verbatim, including any keys in them.
  for (std::size_t i = count; i + count <= wanted; i += count) player.insert(begin, records + ',');
}

/// Returns milliseconds.
double Now(clockid_t clock) {
  // Two seconds and 500,000,000 nanoseconds become 2500.
  timespec time{};
  clock_gettime(clock, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
}

double WorkOf(const std::function<void()>& action) {
  // This clock stands still while the thread sleeps and ignores other threads, so waiting for
  // pictures or the realm does not make a screen look slow.
  const double before = Now(CLOCK_THREAD_CPUTIME_ID);
  action();
  return Now(CLOCK_THREAD_CPUTIME_ID) - before;
}

engine::SceneObject& Front() {
  auto& director = CorvaneScreenDirector::Director();
  // An open dialog takes precedence over the screen behind it. Without a dialog there must be a
  // current screen.
  return director.CurrentDialog() ? director.CurrentDialog()->Object() : director.CurrentScreen()->Object();
}

struct Work {
  double opening = 0;      ///< including its first step
  double longestStep = 0;  ///< of the following steps, while pictures load and lists move
};

/// Scrolls every visible list to its end.
double LookThroughLists() {
  double longestStep = 0;
  Front().ForEachInChildren<engine::ScrollView>([&](engine::ScrollView& list) {
    // The distance is measured once, before scrolling. The steps below go to tenths of it, so 500
    // hidden units are visited at 50, 100 and so on up to 500.
    const engine::Vec2 hidden = list.Hidden();
    // The list is checked again before each move, because the previous step may have switched it
    // off. Lists that hide nothing cost no step.
    for (int i = 1; i <= 10 && list.ActiveAndEnabled() && (hidden.x > 0 || hidden.y > 0); ++i)
      longestStep = std::max(longestStep, WorkOf([&] {
                               list.ScrollTo(hidden * (float(i) / 10));
                               // The step belongs to the measurement, because work that scrolling
                               // causes may happen there and not in ScrollTo itself.
                               engine::Driver::Current().Step();
                             }));
  });
  return longestStep;
}

Work Open(const std::string& key) {
  engine::Driver& driver = engine::Driver::Current();
  Work work;
  work.opening = WorkOf([&] {
    Examples::Open(key);
    driver.Step();
  });
  // Ends after five steps in a row without pending outside work, or after 100 steps. If work is
  // pending during the first three steps, the loop ends after the eighth. One quiet step would not
  // be enough, because a finished load can start another.
  for (int quiet = 0, i = 0; quiet < 5 && i < 100; ++i) {
    work.longestStep = std::max(work.longestStep, WorkOf([&] { driver.Step(); }));
    quiet = engine::OutsideWork::Pending() > 0 ? 0 : quiet + 1;
    // Waiting stays outside WorkOf, so whatever runs here is not counted as part of a step.
    engine::OutsideWork::AwaitOne(0.05);
  }
  // Lists move after the loading loop, and their slowest step competes with the slowest loading
  // step for the same number.
  work.longestStep = std::max(work.longestStep, LookThroughLists());
  // The picture is requested after the last measurement, so its cost appears in neither number.
  driver.GetDisplay().Picture();
  return work;
}

// Does nothing if the player has no global chat room.
void Talk(const std::string& line) {
  if (IChatRoom* room = LocalPlayer().Get<ChatManager>().GetChatRoomForChatChannel(ChatChannel::Global))
    room->SendMessage(line, LocalPlayer().AccountName(), LocalPlayer().KesplayerGukey().ToString(), false, false);
}

/// Plays the first battle of the story up to its rewards.
void Fight() {
  engine::Driver& driver = engine::Driver::Current();
  QxMission_BeginStoryMissionRequest request;
  request.regionKey = "story_1";
  request.nodeKey = "story_1_1";
  // Takes the first five usable heroes in the order of the account, regardless of their strength.
  for (const auto& hero : LocalPlayer().getAllHeroes())
    if (hero->IsUsableInCombat() && request.characterIDs.size() < 5) request.characterIDs.push_back(hero->uniqueID);
  NodeBattle{.launch = {}, .leaveScreens = [] {}}.Begin(std::move(request));
  // The limit keeps a battle that never shows its rewards from blocking the whole run. The buttons
  // below are then looked for anyway.
  for (int i = 0; i < 600 && !CorvaneScreenDirector::Director().IsDialogActive("RewardDialog"); ++i) {
    // The battle may not exist yet in the first passes, so automatic play is switched on again in
    // each pass.
    if (const auto battle = Services::Get<MissionManager>().currentVisibleInstance())
      battle->autoPlayState = AutoplayState::Active;
    driver.RunFor(1);
  }
  // The order matters: the prompt is clicked before the confirmation. A button that is not found
  // is skipped.
  for (const char* button : {"continuePromptText", "confirm"}) {
    driver.RunFor(2);
    if (engine::SceneObject* part = Front().Find(button)) engine::Touch::ClickOn(*part);
  }
}

void Run(int rounds, bool inWindow, std::vector<std::string> keys) {
  // Declared before the realm, so that it is destroyed after it. The realm is started with a file
  // in this folder.
  engine::TemporaryFolder folder;
  std::string player = engine::Files::Read("realm/players/experienced.json").value();
  Multiply(player, "heroes", 310);
  Multiply(player, "equipment", 1000);
  Multiply(player, "jewels", 2000);
  // The enlarged player must be on disk before the realm starts with its path.
  engine::Files::Write(folder / "player.json", player);
  const RealmProcess realm({"--player", folder / "player.json"});
  engine::Driver driver({.offScreen = !inWindow});
  // The settings come from the realm object, so it has to exist before the client is configured.
  for (const std::string& setting : realm.Settings()) BuildConfig::Set(setting);
  engine::Device::SetConnection(engine::Reachability::LocalNetwork);
  BuildConfig::DisableTutorial();
  const Screens screens("LoginScreen");
  const double firstStep = WorkOf([&] { driver.Step(); });
  // Counts from the start of the process and serves as the baseline for the login time below.
  const double shown = Now(CLOCK_PROCESS_CPUTIME_ID);
  std::printf("start to login screen: %.0f ms of work of all threads, of which %.1f the first step\n", shown,
              firstStep);
  AwaitLogin();
  driver.RunFor(1);
  std::printf("login to map: %.0f ms\n", Now(CLOCK_PROCESS_CPUTIME_ID) - shown);
  Examples::Open("Friends");
  driver.RunFor(5);
  constexpr int steps = 1000;
  // The average hides single outliers. A total of 50 ms for 1000 steps is printed as 50 us.
  const double still = WorkOf([&] {
    for (int i = 0; i < steps; ++i) driver.Step();
  });
  std::printf("a step in which nothing changes: %.1f us\n", still * 1000 / steps);

  // Must be remembered before the keys are filled in, because it also decides whether each round
  // contains a battle.
  const bool isWholeGame = keys.empty();
  if (isWholeGame) keys = Screens::Keys();  // this builds all screens
  driver.RunFor(3);

  // `first` keeps the round in which nothing is cached yet, `later` the best values of all
  // following rounds.
  std::map<std::string, Work> first, later;
  for (int round = 1; round <= rounds; ++round) {
    for (const std::string& key : keys) {
      if (key == "LoginScreen") continue;
      const Work work = Open(key);
      // Does not replace an existing entry, so the values of the first opening survive.
      first.try_emplace(key, work);
      if (round > 1) {
        // In the second round this inserts the work itself, and from then on the smaller values
        // win. Openings of 40, 12 and 9 ms give 40 for the first and 9 for later.
        Work& best = later.try_emplace(key, work).first->second;
        best = {std::min(best.opening, work.opening), std::min(best.longestStep, work.longestStep)};
      }
      auto& director = CorvaneScreenDirector::Director();
      // Closing the dialog and returning to the map gives every key the same starting point.
      director.PopSystemDialog();
      director.ReplaceRootScreenWithKey("WorldMap");
      driver.RunFor(0.5);
      Talk(key);
    }
    if (isWholeGame) Fight();
    driver.RunFor(60);
    // Taken after a quiet minute, so that short-lived memory of the last screens is less likely to
    // count.
    const struct mallinfo2 heap = mallinfo2();
    // Blocks that malloc maps separately are missing in `uordblks`, so `hblkhd` is added.
    std::printf("round %d, after %.0f minutes: %.1f MB, of which %.1f in use\n", round, driver.Time() / 60,
                double(engine::GetSystemMemoryUsage()->usedMegs), double(heap.uordblks + heap.hblkhd) / (1 << 20));
    // Shows the line at once even if the output goes to a file or pipe during a long run.
    std::fflush(stdout);
  }
  std::printf("%-44s first: opens, longest step   later: opens, longest step (ms)\n", "");
  for (const auto& [key, work] : first) {
    // With a single round there are no later values. Zeros stand in for them and never make a row
    // slow.
    const Work again = later.contains(key) ? later[key] : Work();
    // Later openings have the stricter limit. A screen with 8 ms at first and 6 ms later is
    // printed.
    if (work.opening < 10 && work.longestStep < 10 && again.opening < 5 && again.longestStep < 5) continue;
    std::printf("%-44s%12.1f%14.1f%18.1f%14.1f\n", key.c_str(), work.opening, work.longestStep, again.opening,
                again.longestStep);
  }
}

}  // namespace
}  // namespace corvane

int main(int count, char** arguments) {
  mallopt(M_ARENA_MAX, 2);  // like the client
  // Setting the threshold explicitly also stops glibc from adjusting it while the program runs,
  // which keeps the rounds comparable.
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  std::vector<std::string> words(arguments + 1, arguments + count);
  // The first word is always taken as the number of rounds. A word that is not a number gives 0,
  // and then no screen is opened.
  const int rounds = words.empty() ? 3 : std::atoi(words[0].c_str());
  if (!words.empty()) words.erase(words.begin());
  // Removes the word wherever it stands, so that the remaining words are screen keys.
  const bool inWindow = std::erase(words, "window") > 0;
  corvane::Run(rounds, inWindow, std::move(words));
}
