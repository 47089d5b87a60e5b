#pragma once

#include <cstdint>
#include <string>

namespace engine {

enum class Reachability : std::uint8_t { None, Mobile, LocalNetwork };

/// What the program may know of the device it runs on. Every fact can be set, for tests and for the command line.
struct Device {
  std::string buildNumber = "1";
  std::string channel = "aos";
  std::string model;
  std::string osVersion;
  std::string deviceType = "phone";
  std::string language = "en";  ///< ISO 639, from the system's settings
  std::string packageId = "game.corvane.client";
  std::string uniqueId;  ///< stable on this device, made from its own id and not that id itself
  std::int32_t memoryMegabytes = 0;
  std::int32_t utcOffsetMinutes = 0;
  bool notificationsAllowed = true;

  static Device& Current();
  /// Asked again at most once a second. Tests set it to cut the line.
  static Reachability Connection();
  static void SetConnection(Reachability connection);
};

}  // namespace engine
