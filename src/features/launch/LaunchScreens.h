#pragma once

namespace corvane {

/// Makes the screens and dialogs before battles known.
void RegisterLaunch();

}  // namespace corvane
