#include "assets/BundleNames.h"

#include <utility>

#include "engine/device/Device.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"

namespace corvane {
namespace {

using Name = std::pair<std::string_view, std::string_view>;

constexpr Name moved[] = {
    {"items", "atlas-items"},
    {"ui-store-events", "atlas-store-events"},
    {"ui-store", "atlas-store"},
    {"ui-equipment", "atlas-equipment"},
    {"ui-worldmap", "atlas-worldmap"},
    {"skills", "atlas-skills"},
    {"temple-icons", "atlas-temple-icons"},
    {"avatars", "atlas-avatars"},
    {"events_popups", "atlas-event-popups"},
    {"combat-ui", "atlas-combat"},
    {"atlas-common", "shared"},
};

constexpr Name platforms[] = {
    {"ios", "iOS"}, {"android", "Android"}, {"linux", "Linux"},
    {"osx", "OSX"}, {"windows", "Windows"}, {"webgl", "WebGL"},
};

std::string_view Find(std::span<const Name> names, std::string_view name) {
  const auto found = std::ranges::find(names, name, &Name::first);
  return found == names.end() ? std::string_view() : found->second;
}

}  // namespace

std::string FixAssetBundleName(std::string_view bundle, std::string_view asset) {
  const std::string name = LowerCase(bundle);
  const std::string_view now = Find(moved, name);
  if (now.empty()) return name;
  Logger::Warning("Warning! Asset " + std::string(asset) + " has been requested from the asset bundle '" + name +
                  "' but it has been moved to '" + std::string(now) + "'");
  return std::string(now);
}

std::string_view GetPlatformName() { return Find(platforms, engine::Device::Current().clientType); }

}  // namespace corvane
