#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"
#include "features/hud/HudRows.h"

namespace engine {
class Text;
}

namespace corvane {

class CurrencyHudController;
class HudIcon;

/// The frame of the main screens: a column of icons on each side and a row below, defined by `HudRows`, and the
/// player's active boosts. Follows changes of the account within two seconds, or immediately after certain events.
/// Templates of screens based on "HudPage" include it.
class MainHUDController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

  /// Updates the icons. Does nothing if nothing changed.
  void Refresh();

  struct Icon {
    const HudRow* row;
    std::string key;
    engine::Ref<engine::SceneObject> object;  ///< null if it could not be created
    engine::Ref<HudIcon> icon;                ///< null if the template has no `HudIcon`
  };
  static Icon Make(const HudRow& row, const std::string& key, engine::SceneObject& column);

 private:
  template <class... Events>
  void RefreshOn() {
    (Listen<Events>([this](const auto&) { Refresh(); }), ...);
  }
  engine::Routine Follow();
  const engine::Ref<engine::SceneObject>& ColumnOf(const HudRow& row) const;
  void ShowIcons();
  void Sort();
  void ShowBoosts();
  /// Returns true if the boosts fit beside all currencies.
  bool FitsInHeader() const;

  engine::Ref<engine::SceneObject> questIconHolder_, eventButtonsParent_, navigation_;  // left, right, at the bottom
  engine::Ref<engine::SceneObject> chat_;                        // shown after the first tutorials
  engine::Ref<engine::SceneObject> eventBanner_, headerBanner_;  // boosts below the header, or in it if there is room
  engine::Ref<engine::Text> eventBannerText_, headerBannerText_;
  engine::Ref<CurrencyHudController> currencies_;
  std::vector<Icon> icons_;
  bool isRefreshing_ = false;
};

}  // namespace corvane
