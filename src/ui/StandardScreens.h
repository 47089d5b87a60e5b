#pragma once

namespace corvane {

/// Makes the director, the standard dialogs and the load screen known by their keys.
void RegisterStandardScreens();

}  // namespace corvane
