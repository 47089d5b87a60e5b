#pragma once

#include <string>
#include <typeinfo>

#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

/// Fills screens and dialogs that show nothing until somebody gives them something, so that testers see them as players
/// do. Features add at the start what theirs get:
///
///   Examples::Add([](RaidAmountDialogController& dialog) { dialog.Init(4, "energy", nullptr, -1, true); });
class Examples {
 public:
  template <class Fill>
  static void Add(Fill fill) {
    Add(typeid(Fill), OnScreenControllerLoaded(fill));
  }
  /// Opens any screen as the game would, with its example: a dialog over the current screen.
  static void Open(const std::string& screenKey);

 private:
  static void Add(const std::type_info& fill, OnScreenControllerLoaded example);
};

}  // namespace corvane
