#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Binding.h"

namespace engine {
class ScrollView;
}

namespace corvane {

/// The bar of currencies on the main screens. Each entry shows once the story has brought the player to its use.
class CurrencyHudController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnEnabled() override;

  /// For the features behind "HeroVault" and "GuildWar": the entry only shows while its feature says that it is open.
  static void ShowOnlyWhile(std::string entry, std::function<bool()> isOpen);

  // Where the bar was scrolled to, for the next screen that has one.
  void SaveScrollPosition() const;
  void LoadScrollPosition();

 private:
  using Entry = engine::Ref<engine::SceneObject>;
  std::vector<Entry> tutorialLockedCurrencies_;
  engine::Ref<engine::ScrollView> scrollrect_;
  Entry templeKeys_, lostDungeonKeys_, arenaTokens_, heroVault_, guildWar_;
};

}  // namespace corvane
