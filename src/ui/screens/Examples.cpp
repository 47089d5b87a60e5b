/*
 * Keeps a list of example fillers, and opens a screen or dialog by key before running the fillers
 * on it.
 */
#include "ui/screens/Examples.h"

#include <algorithm>
#include <typeindex>

#include "ui/screens/CorvaneScreenDirector.h"
#include "ui/screens/SystemDialogController.h"

namespace corvane {

static std::vector<std::pair<std::type_index, OnScreenControllerLoaded>>& All() {
  // Created on first use, so examples can be registered during static initialisation.
  static std::vector<std::pair<std::type_index, OnScreenControllerLoaded>> examples;
  return examples;
}

void Examples::Add(const std::type_info& fill, OnScreenControllerLoaded example) {
  // Each lambda has its own type, so registering the same one again keeps the first entry.
  const bool isKnown = std::ranges::any_of(All(), [&](const auto& known) { return known.first == fill; });
  if (!isKnown) All().emplace_back(fill, std::move(example));
}

void Examples::Open(const std::string& screenKey) {
  auto& director = CorvaneScreenDirector::Director();
  director.LoadScreen(screenKey, [&](ScreenController& screen) {
    // Tested first, because a system dialog is also a ScreenDialogController and would match the
    // next branch.
    if (auto* system = dynamic_cast<SystemDialogController*>(&screen))
      director.PushSystemDialog(*system);
    else if (auto* dialog = dynamic_cast<ScreenDialogController*>(&screen))
      director.PushDialog(*dialog);
    else
      director.PushScreen(screen);
    // In the order of registration, so examples for base classes come first.
    for (const auto& [fill, example] : All()) example(&screen);
  });
}

}  // namespace corvane
