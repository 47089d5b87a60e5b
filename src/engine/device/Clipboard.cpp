/*
 * Passes text to SDL's clipboard, where zero means success.
 */
#include "engine/device/Clipboard.h"

#include <SDL.h>

namespace engine {

bool CopyToClipboard(const std::string& text) { return SDL_SetClipboardText(text.c_str()) == 0; }

}  // namespace engine
