/*
 * Builds a "mailto:" address and hands it to Device::OpenURL.
 */
#include "engine/device/Mail.h"

#include "engine/device/Clipboard.h"
#include "engine/device/Device.h"
#include "engine/web/Web.h"

namespace engine {

void WriteMail(const std::string& subject, const std::string& body) {
  constexpr std::size_t most = 30'000;
  const std::string beginning = "mailto:?subject=" + Escaped(subject) + "&body=";
  const std::string text = Escaped(body);
  // The limit applies to the escaped text, which can be longer than the body. The clipboard gets
  // the unescaped body, ready to paste.
  if (text.size() <= most) return Device::OpenURL(beginning + text);
  const bool isCopied = CopyToClipboard(body);
  Device::OpenURL(beginning + Escaped(isCopied
                                          ? "The text is too long for a link. It is on your clipboard: paste it here."
                                          : "The text is too long for a link."));
}

}  // namespace engine
