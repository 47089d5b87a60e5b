#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

enum class Reachability : std::uint8_t { None, Mobile, LocalNetwork };

/// Facts about the device. Tests and the command line can change all of them.
struct Device {
  std::string buildNumber = "1";
  std::string channel = "aos";
  std::string clientType = "android";
  std::string model = "n/a";
  std::string osVersion = "n/a";
  std::string locale = "en_US";  ///< from the system settings
  std::string packageId = "game.corvane.client";
  std::int32_t memoryMegabytes = 0;
  float dotsPerInch = 300;  ///< of the display
  std::int32_t utcOffsetMinutes = 0;
  bool notificationsAllowed = true;
  bool canQuit = true;                                    ///< false where programs must not close themselves
  void (*browser)(const std::string& address) = nullptr;  ///< opens a web page or a new message
  /// The phone's address book with one vCard for each person. Empty if there is none or the player denied access.
  std::optional<std::vector<std::string>> contacts;

  /// Main thread only.
  static Device& Current();

  /// Checked at most once a second. Tests can set it to simulate a lost connection.
  static Reachability Connection();
  static void SetConnection(Reachability connection);
  /// The device's address in its network, or the loopback address.
  static std::string IpAddress();
  /// Opens a web page, or a message for "mailto:" and "sms:". Refuses other addresses.
  static void OpenURL(const std::string& address);
  /// Keeps the screen on while a copy of the result exists.
  [[nodiscard]] static std::shared_ptr<void> KeepAwake();
};

}  // namespace engine
