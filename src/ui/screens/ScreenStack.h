#pragma once

#include <algorithm>
#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"

namespace corvane {

/// A stack of open screens or dialogs. Destroyed ones are removed automatically.
template <class Screen>
class ScreenStack {
 public:
  void Push(Screen& screen) { screens_.emplace_back(&screen); }
  template <class Any>
  void Remove(const Any& screen) {
    std::erase_if(screens_, [&](const auto& one) { return !one || one.Get() == &screen; });
  }

  /// Returns null if it is empty.
  Screen* Top() const {
    const auto top = std::find_if(screens_.rbegin(), screens_.rend(), [](const auto& one) { return bool(one); });
    return top == screens_.rend() ? nullptr : top->Get();
  }
  /// Returns a copy, so that loops can open and close screens.
  std::vector<Screen*> FromTop() const {
    std::vector<Screen*> screens;
    for (auto one = screens_.rbegin(); one != screens_.rend(); ++one)
      if (*one) screens.push_back(one->Get());
    return screens;
  }
  bool Has(std::string_view key) const {
    return std::ranges::any_of(screens_, [&](const auto& one) { return one && one->ScreenKey() == key; });
  }

 private:
  std::vector<engine::Ref<Screen>> screens_;  // top one last
};

}  // namespace corvane
