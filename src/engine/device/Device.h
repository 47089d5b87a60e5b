#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

enum class Reachability : std::uint8_t { None, Mobile, LocalNetwork };

/// What the program may know of the device it runs on. Every fact can be set, for tests and for the command line.
struct Device {
  std::string buildNumber = "1";
  std::string channel = "aos";
  std::string clientType = "android";
  std::string model = "n/a";
  std::string osVersion = "n/a";
  std::string locale = "en_US";  ///< from the system's settings
  std::string packageId = "game.corvane.client";
  std::int32_t memoryMegabytes = 0;
  float dotsPerInch = 300;  ///< of the display
  std::int32_t utcOffsetMinutes = 0;
  bool notificationsAllowed = true;
  bool canQuit = true;                                    ///< programs may end themselves there
  void (*browser)(const std::string& address) = nullptr;  ///< opens a page, or a message to be sent
  /// The phone's address book, one record a person; none where there is no such book, or the player does not open it.
  std::optional<std::vector<std::string>> contacts;

  /// Main thread only.
  static Device& Current();

  /// Asked again at most once a second. Tests set it to cut the line.
  static Reachability Connection();
  static void SetConnection(Reachability connection);
  /// Its own address in the network; the loopback one when there is no other.
  static std::string IpAddress();
  /// In the system's browser, or "mailto:" and "sms:" where texts are written. Other addresses are refused.
  static void OpenURL(const std::string& address);
  /// The screen stays on for as long as a copy of the result is kept.
  [[nodiscard]] static std::shared_ptr<void> KeepAwake();
};

}  // namespace engine
