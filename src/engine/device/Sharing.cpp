#include "engine/device/Sharing.h"

#include "engine/device/Clipboard.h"
#include "engine/device/Device.h"

namespace engine {

void ShareFile(const std::filesystem::path& file, const std::string& text) {
  CopyToClipboard(text);
  Device::Current().browser("file://" + file.string());
}

}  // namespace engine
