#include "ui/screens/Examples.h"

#include "ui/screens/ScreenController.h"
#include "ui/screens/ScreenDirector.h"

#include <algorithm>
#include <typeindex>

namespace corvane {

static std::vector<std::pair<std::type_index, OnScreenControllerLoaded>>& All() {
  static std::vector<std::pair<std::type_index, OnScreenControllerLoaded>> examples;
  return examples;
}

void Examples::Add(const std::type_info& fill, OnScreenControllerLoaded example) {
  const bool isKnown = std::ranges::any_of(All(), [&](const auto& known) { return known.first == fill; });
  if (!isKnown) All().emplace_back(fill, std::move(example));
}

void Examples::Show(ScreenController& screen) {
  for (const auto& [fill, example] : All()) example(&screen);
}

}  // namespace corvane
