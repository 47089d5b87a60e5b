#pragma once

namespace corvane {

/// Whether offers may pop up by themselves. Scripted dialogs switch it off meanwhile.
struct PopUpManager {
  static inline bool AllowPopups = true;
};

}  // namespace corvane
