#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Binding.h"

namespace engine {
class ScrollView;
}

namespace corvane {

/// The bar of currencies on the main screens. Each currency appears when the story has unlocked its use.
class CurrencyHudController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;
  /// Shows the currencies that are in use now.
  void Refresh();

  /// Shows an entry only while its feature is open. Used for "HeroVault" and "GuildWar".
  static void ShowOnlyWhile(std::string entry, std::function<bool()> isOpen);

  // The next screen with this bar uses the same scroll position.
  void SaveScrollPosition() const;
  void LoadScrollPosition();

 private:
  using Entry = engine::Ref<engine::SceneObject>;
  std::vector<Entry> tutorialLockedCurrencies_;
  engine::Ref<engine::ScrollView> scrollrect_;
  Entry templeKeys_, lostDungeonKeys_, arenaTokens_, heroVault_, guildWar_;
};

}  // namespace corvane
