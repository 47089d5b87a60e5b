#include "ui/screens/ScreenNavigator.h"

#include "engine/Binding.h"
#include "ui/screens/ScreenDirector.h"

namespace corvane {
namespace {

using enum ScreenNavigator::NavigationMode;
constexpr std::pair<ScreenNavigator::NavigationMode, std::string_view> modeNames[] = {
    {ReplaceCurrent, "ReplaceCurrent"}, {ReplaceRoot, "ReplaceRoot"}, {Push, "Push"}, {Pop, "Pop"}};

}  // namespace

void ScreenNavigator::Bind(engine::Binding& bind) {
  bind.Value("navigationMode", navigationMode_, ReplaceCurrent, modeNames);
  bind.Value("ScreenKeyTarget", ScreenKeyTarget_);
  bind.Action(
      "OnNavigate", [this] { OnNavigate(); }, engine::Need::Optional);
}

void ScreenNavigator::OnNavigate() {
  ScreenDirector& director = ScreenDirector::Director();
  if (navigationMode_ == Pop) return director.PopScreen();
  if (ScreenKeyTarget_.empty()) return;
  if (navigationMode_ == Push) director.PushScreenWithKey(ScreenKeyTarget_);
  if (navigationMode_ == ReplaceCurrent) director.ReplaceCurrentScreenWithKey(ScreenKeyTarget_);
  if (navigationMode_ == ReplaceRoot) director.ReplaceRootScreenWithKey(ScreenKeyTarget_);
}

}  // namespace corvane
