#pragma once

#include <string>
#include <typeinfo>

#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {

/// Example content for screens and dialogs that are empty without data, so that testers see them like players. Features
/// register their examples at the start:
///
///   Examples::Add([](RaidAmountDialogController& dialog) { dialog.Init(4, "energy", nullptr, -1, true); });
class Examples {
 public:
  template <class Fill>
  static void Add(Fill fill) {
    Add(typeid(Fill), OnScreenControllerLoaded(fill));
  }
  /// Opens a screen or dialog with its example. Dialogs open over the current screen.
  static void Open(const std::string& screenKey);

 private:
  static void Add(const std::type_info& fill, OnScreenControllerLoaded example);
};

}  // namespace corvane
