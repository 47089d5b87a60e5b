#pragma once

#include <functional>

#include "features/ascension/AscensionMaterialControl.h"
#include "gamedata/StatType.h"
#include "ui/controls/PanelBase.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class AscensionPanel;
class HeroViewer;

/// Returns the maximum ascension level of stats, which depends on the guild's perks.
std::int32_t AvailableStatAscensions();

/// A stat of a hero. A tap opens the cell and shows the price of the next level.
class ScrollViewCellStatAscension : public ScrollViewContentCell {
 public:
  using StatAscensionResponseCallback = std::function<void(bool success)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(std::shared_ptr<Character> hero, StatType stat, StatAscensionResponseCallback callback);
  /// Selecting the open cell again closes it.
  void NotifyContentCellSelected(bool selected);

 private:
  enum class AscensionState : std::int32_t {
    VALID,
    INVALID_INSUFFICIENT_MATERIALS,
    INVALID_INSUFFICIENT_PERK_LEVEL,
    INVALID_NO_GUILD
  };
  void Refresh();
  void OnAscendButtonClicked();
  void OnUndeadAscendButtonClicked() const;
  /// Returns an empty price at the maximum level.
  std::vector<QxCurrency_Pair> NextPrice() const;
  AscensionState StateFor(const std::vector<QxCurrency_Pair>& price) const;

  std::shared_ptr<Character> currentCharacter_;
  StatType statType_{};
  bool isSelected_ = false;
  AscensionState ascensionState_{};
  StatAscensionResponseCallback callback_;

  engine::Ref<engine::Text> statNameText_, statDetailText_, statBonusText_, awakenInfoText_, awakenNotifText_;
  engine::Ref<engine::Button> ascendButton_, undeadAscendButton_;  // the second one explains why the stat cannot ascend
  engine::Ref<engine::SceneObject> selectedObject_, unselectedObject_, badge_;
  AscensionMaterialSlots materialSlots_;
};

/// Lists the stats of an ascended hero, which can be ascended one by one.
class StatAscensionPanel : public PanelBase, public CellsOf<ScrollViewCellStatAscension> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character&) const override { return false; }  ///< the parent panel decides
  void SetStatAscensionResponseCallback(ScrollViewCellStatAscension::StatAscensionResponseCallback callback);

 private:
  void RefreshDisplay();
  int NumberOfCellsInTable() override;
  void ConfigureCellForIndex(ScrollViewCellStatAscension& cell, int index) override;
  void CellSelected(ScrollViewCellStatAscension& cell, int index) override;

  engine::Ref<engine::Text> heroNameText_, awakenNotifText_;
  engine::Ref<engine::Button> contributeButton_, joinGuildButton_, upgradeButton_;
  engine::Ref<ScrollViewContentController> scrollView_;
  engine::Ref<HeroViewer> heroViewer_;
  ScrollViewCellStatAscension::StatAscensionResponseCallback statAscensionResponseCallback_;
};

/// The barracks tab for ascending a hero and, after that, its stats.
class AscensionBasePanel : public PanelBase {
 public:
  void Bind(engine::Binding& bind) override;
  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character&) const override;
  void ParentScreenDidHideDialog() override;

 private:
  engine::Ref<AscensionPanel> ascensionPanel_;
  engine::Ref<StatAscensionPanel> statAscensionPanel_;
};

/// The same tab, created when it is first shown.
class AscendPrefabPanelBase : public TemplatePanelBase {
 public:
  bool CanDisplayHero(const Character&) const override;
};

}  // namespace corvane
