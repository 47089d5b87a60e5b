/*
 * Looks up the first word of an action text in a table that features fill through Add, and calls
 * the function found there with the remaining words. Keys containing "dynamicurl" bypass the table
 * and open a page named in gameDefs.
 */
#include "features/festivals/EventActions.h"

#include <map>

#include "engine/Templates.h"
#include "engine/device/Device.h"
#include "foundation/Logger.h"
#include "foundation/TextTools.h"
#include "gamedata/GameData.h"
#include "ui/screens/PopUpManager.h"

namespace corvane {
namespace {

using Action = EventActions::Action;
struct Way {
  std::function<void(const Action&)> perform;
  std::string screenKey;
  // Without a screen key the action depends on no template and is open.
  bool IsOpen() const { return screenKey.empty() || engine::Templates::Has(screenKey); }
};
using Actions = std::map<std::string, Way, std::less<>>;

Actions& All() {
  static Actions actions;
  return actions;
}

}  // namespace

void EventActions::Add(std::string key, std::function<void(const Action&)> perform, std::string screenKey) {
  All()[std::move(key)] = {std::move(perform), std::move(screenKey)};
}

bool LeadsOn(const std::string& action) {
  // Without a bar, find returns npos and substr keeps the whole text.
  const std::string key = action.substr(0, action.find('|'));
  const auto found = All().find(key);
  return found == All().end() ? GameData::Current().gameDefs.Has(key) : found->second.IsOpen();
}

void PerformAction(const std::string& text, std::function<void()> onDone) {
  Logger::Log("PerformAction called with " + text);
  const auto parts = SplitAll(text, '|');
  std::vector<std::string> words(parts.begin(), parts.end());
  words.resize(3);
  if (words[0].find("dynamicurl") != std::string::npos) {
    const std::string page = GameData::Current().gameDefs.GetOr(words[0], "");
    if (!page.empty()) engine::Device::OpenURL(page);
    // onDone is not called on this path.
    return;
  }
  const auto found = All().find(words[0]);
  if (found == All().end() || !found->second.IsOpen()) return;
  // Needs a name: a temporary would be destroyed at once, before perform runs.
  const PopUpManager::Hold quiet = PopUpManager::Forbid();
  Logger::Guard([&] { found->second.perform({words[1], words[2], onDone ? std::move(onDone) : [] {}}); });
}

}  // namespace corvane
