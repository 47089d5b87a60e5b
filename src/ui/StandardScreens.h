#pragma once

namespace corvane {

/// Registers the director, the standard dialogs and the loading screen.
void RegisterStandardScreens();

}  // namespace corvane
