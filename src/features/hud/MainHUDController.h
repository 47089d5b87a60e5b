#pragma once

#include <string>
#include <vector>

#include "engine/Binding.h"
#include "features/hud/HudRows.h"

namespace engine {
class Text;
}

namespace corvane {

class HudIcon;

/// What surrounds the main screens: a column of icons on either side and a row below, made of what features add to
/// `HudRows`, and the player's running boosts. It follows the account within two seconds, and at once where an event
/// tells of a change. Templates of screens begin with "HudPage" to have it.
class MainHUDController : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnEnabled() override;

  /// Shows what there is now. Nothing is made or moved when nothing changed.
  void Refresh();

  struct Icon {
    const HudRow* row;
    std::string key;
    engine::Ref<engine::SceneObject> object;  ///< null when it could not be made
    engine::Ref<HudIcon> icon;                ///< null for those that are all template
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

  engine::Ref<engine::SceneObject> questIconHolder_, eventButtonsParent_, navigation_;  // left, right, at the bottom
  engine::Ref<engine::SceneObject> chat_;  // for those who have the first lessons behind them
  engine::Ref<engine::SceneObject> eventBanner_;
  engine::Ref<engine::Text> eventBannerText_;
  std::vector<Icon> icons_;
  bool isRefreshing_ = false;
};

}  // namespace corvane
