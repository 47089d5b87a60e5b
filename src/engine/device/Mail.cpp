#include "engine/device/Mail.h"

#include "engine/device/Clipboard.h"
#include "engine/device/Device.h"

namespace engine {

std::string Escaped(std::string_view text) {
  constexpr char digits[] = "0123456789ABCDEF";
  std::string escaped;
  for (const char letter : text) {
    const bool isPlain = (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
                         (letter >= '0' && letter <= '9') || std::string_view("-_.~").find(letter) != std::string::npos;
    const auto byte = static_cast<unsigned char>(letter);
    escaped += isPlain ? std::string(1, letter) : std::string{'%', digits[byte >> 4], digits[byte & 15]};
  }
  return escaped;
}

void WriteMail(const std::string& subject, const std::string& body) {
  constexpr std::size_t most = 30'000;
  const std::string beginning = "mailto:?subject=" + Escaped(subject) + "&body=";
  const std::string text = Escaped(body);
  if (text.size() <= most) return Device::OpenURL(beginning + text);
  const bool isCopied = CopyToClipboard(body);
  Device::OpenURL(beginning + Escaped(isCopied
                                          ? "The text is too long for a link. It is on your clipboard: paste it here."
                                          : "The text is too long for a link."));
}

}  // namespace engine
