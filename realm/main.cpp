#include <signal.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <sstream>
#include <string_view>

#include "foundation/Errors.h"
#include "realm/Realm.h"

namespace {

constexpr const char* usage =
    R"(realm [--address 127.x.x.x] [--content FOLDER] [--player FILE] [--world FILE]
      [--fault KIND[=VALUE][:REQUEST[:TIMES]]]... [--chat-fault KIND[=VALUE][::TIMES]]...

Replaces the servers of the game until it gets a signal or its parent process ends. Prints the settings with which a
client uses it.
  --address  address to listen on; by default the first free one of 127.0.1.x
  --content  folder of the content bundles to serve
  --player   JSON table for the start of new players
  --world    file that stores accounts, guilds and everything else between runs; without it the realm forgets them
  --fault    a fault for requests: refuse=reason, delay=seconds, drop, garble, twice, hangup (=done: after execution,
             =answered: after the answer) or push=CLASS; affects one request of any class, unless a class and a number
             (-1: all) are given
  --chat-fault  the same for messages to the chat server
)";

std::string Read(const std::string& file) {
  std::ostringstream text;
  if (!(text << std::ifstream(file).rdbuf())) throw corvane::Error("Cannot read " + file);
  return std::move(text).str();
}

void Serve(int count, char** arguments) {
  using corvane::realm::Fault;
  using corvane::realm::Realm;
  Realm::Options options;
  std::vector<Fault> faults, chatFaults;
  for (int i = 1; i < count; i += 2) {
    const std::string_view name = arguments[i];
    const std::string value = i + 1 < count ? arguments[i + 1] : "";
    if (value.empty()) throw corvane::Error(usage);
    if (name == "--address")
      options.address = value;
    else if (name == "--content")
      options.content = value;
    else if (name == "--player")
      options.newPlayer = Read(value);
    else if (name == "--world")
      options.world = value;
    else if (name == "--fault")
      faults.push_back(Fault::Parse(value));
    else if (name == "--chat-fault")
      chatFaults.push_back(Fault::Parse(value));
    else
      throw corvane::Error(usage);
  }

  // Blocked before any thread starts, so that no thread handles these signals before the wait below.
  sigset_t signals;
  sigemptyset(&signals);
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&signals, signal);
  sigprocmask(SIG_BLOCK, &signals, nullptr);
  const pid_t parent = getppid();
  prctl(PR_SET_PDEATHSIG, SIGTERM);

  Realm realm(std::move(options));
  for (Fault& fault : faults) realm.Disturb(std::move(fault));
  for (Fault& fault : chatFaults)
    realm.WithChat([&](corvane::realm::ChatServer& chat) { chat.Disturb(std::move(fault)); });
  std::printf(
      "PLATFORM_CANVAS_URL=%s\nLOGGLY_CLIENT_URL=%s\nTELEMETRY_ENDPOINT_URL=%s\nCLIENT_ADDRESS_URL=%s\n"
      "SYSTEM_MESSAGE_DIALOG=%s\nThe realm is open.\n",
      realm.LaunchRoot().c_str(), realm.LogRoot().c_str(), realm.TelemetryRoot().c_str(), realm.AddressPage().c_str(),
      realm.HasTrouble() ? "true" : "false");
  std::fflush(stdout);
  int signal = 0;
  if (getppid() == parent) sigwait(&signals, &signal);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    Serve(count, arguments);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
