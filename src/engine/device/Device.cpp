/*
 * Collects facts about the device from Linux system files, environment variables and SDL.
 * Device::Current asks once and then returns the same changeable object, whose `browser` also
 * serves OpenURL. The network is asked again when the last answer is at least a second old, and
 * Connection and IpAddress share that answer.
 */
#include "engine/device/Device.h"

#include <SDL_misc.h>
#include <SDL_video.h>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>

#include "foundation/Clock.h"
#include "foundation/Logger.h"
#include "foundation/Numbers.h"

namespace engine {
namespace {

// Gives an empty string if the file cannot be read. Texts in the device tree end with a null byte,
// which is cut off here.
std::string FirstLine(const char* path) {
  std::string line;
  std::getline(std::ifstream(path), line);
  while (!line.empty() && (line.back() == '\0' || line.back() == ' ')) line.pop_back();
  return line;
}

/// Reads "de_DE" from "de_DE.UTF-8".
std::string SystemLocale() {
  // The first variable that is set and not empty decides. "de_DE@euro" gives "de_DE".
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (!value || !*value) continue;
    const std::string locale(value, std::strcspn(value, ".@"));
    return locale == "C" || locale == "POSIX" ? "en_US" : locale;
  }
  return "en_US";
}

Device AskSystem() {
  Device device;
  device.browser = [](const std::string& address) { SDL_OpenURL(address.c_str()); };
  for (const char* path : {"/sys/class/dmi/id/product_name", "/proc/device-tree/model"})
    if (std::string model = FirstLine(path); !model.empty()) {
      device.model = std::move(model);
      break;
    }
  if (utsname system{}; uname(&system) == 0) device.osVersion = system.release;
  device.locale = SystemLocale();
  // Multiplied in 64 bits because the number of bytes can exceed 32 bits: 2,097,152 pages of 4,096
  // bytes are 8,192 megabytes.
  device.memoryMegabytes =
      static_cast<std::int32_t>(static_cast<std::int64_t>(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20);
  const std::time_t now = std::time(nullptr);
  if (std::tm local{}; localtime_r(&now, &local))
    device.utcOffsetMinutes = corvane::RoundToInt32(static_cast<double>(local.tm_gmtoff) / 60);
  return device;
}

struct Network {
  Reachability reachability = Reachability::None;
  std::string address = "127.0.0.1";
};

bool IsMobile(std::string_view card) {
  constexpr std::string_view beginnings[] = {"rmnet", "ccmni", "wwan", "ppp"};
  return std::ranges::any_of(beginnings, [&](std::string_view beginning) { return card.starts_with(beginning); });
}

/// Excludes loopback and link-local addresses.
bool IsUsable(const sockaddr* address) {
  if (!address) return false;
  if (address->sa_family == AF_INET) return true;
  return address->sa_family == AF_INET6 &&
         !IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6*>(address)->sin6_addr);
}

Network AskNetwork() {
  Network network;
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return network;
  bool hasCard = false;
  for (const ifaddrs* one = all; one; one = one->ifa_next) {
    if (one->ifa_flags & IFF_LOOPBACK) continue;
    std::error_code error;
    // Interfaces backed by a device have this link, purely virtual ones such as bridges do not. It
    // is checked before the state, so a card that is switched off still counts as a card.
    hasCard |= std::filesystem::exists(std::string("/sys/class/net/") + one->ifa_name + "/device", error);
    constexpr unsigned ready = IFF_UP | IFF_RUNNING;
    if ((one->ifa_flags & ready) != ready || !IsUsable(one->ifa_addr)) continue;

    const Reachability way = IsMobile(one->ifa_name) ? Reachability::Mobile : Reachability::LocalNetwork;
    // Relies on the order of the enum: a local network replaces a mobile one, but not the other
    // way round.
    if (way < network.reachability) continue;
    network.reachability = way;
    char text[INET_ADDRSTRLEN];
    if (one->ifa_addr->sa_family == AF_INET)
      network.address =
          inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr, text, sizeof text);
  }
  freeifaddrs(all);
  // A container without a network card uses servers on the same machine.
  if (!hasCard && network.reachability == Reachability::None) network.reachability = Reachability::LocalNetwork;
  return network;
}

std::optional<Reachability> setConnection;

const Network& LastNetwork() {
  static Network network;
  static double asked = -1;
  if (const double now = corvane::Clock::Seconds(); asked < 0 || now >= asked + 1) {
    network = AskNetwork();
    asked = now;
  }
  return network;
}

}  // namespace

Device& Device::Current() {
  static Device device = AskSystem();
  return device;
}

// Once set, a connection stays in force until another is set. IpAddress does not follow it and
// still reports what the system says.
Reachability Device::Connection() { return setConnection ? *setConnection : LastNetwork().reachability; }

void Device::SetConnection(Reachability connection) { setConnection = connection; }

std::string Device::IpAddress() { return LastNetwork().address; }

void Device::OpenURL(const std::string& address) {
  for (const char* kind : {"https://", "http://", "mailto:", "sms:"})
    if (address.starts_with(kind)) return Current().browser(address);
  corvane::Logger::Warning("Refused to open this kind of address", corvane::Logger::LocalAndRemote,
                           {{"address", address}});
}

std::shared_ptr<void> Device::KeepAwake() {
  static std::weak_ptr<void> kept;
  if (auto hold = kept.lock()) return hold;
  SDL_DisableScreenSaver();
  // The address is only a non-null marker, which the test of `lock` above needs. The work is in
  // the deleter: it turns the screen saver on again when the last copy is gone.
  const std::shared_ptr<void> hold(&kept, [](void*) { SDL_EnableScreenSaver(); });
  kept = hold;
  return hold;
}

}  // namespace engine
