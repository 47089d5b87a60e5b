#pragma once

#include <functional>

#include "features/ascension/AscensionMaterialControl.h"
#include "gamedata/StatType.h"
#include "ui/controls/PanelBase.h"
#include "ui/lists/ScrollViewContentController.h"

namespace corvane {

class AscensionPanel;
class HeroViewer;

/// How far the player's guild lets every stat rise.
std::int32_t AvailableStatAscensions();

/// One stat of a hero. A tap opens it and shows what the next step takes.
class ScrollViewCellStatAscension : public ScrollViewContentCell {
 public:
  using StatAscensionResponseCallback = std::function<void(bool success)>;

  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void SetData(std::shared_ptr<Character> hero, StatType stat, StatAscensionResponseCallback callback);
  /// The chosen one closes when it is chosen again.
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
  /// Nothing behind the last step.
  std::vector<QxCurrency_Pair> NextPrice() const;
  AscensionState StateFor(const std::vector<QxCurrency_Pair>& price) const;

  std::shared_ptr<Character> currentCharacter_;
  StatType statType_{};
  bool isSelected_ = false;
  AscensionState ascensionState_{};
  StatAscensionResponseCallback callback_;

  engine::Ref<engine::Text> statNameText_, statDetailText_, statBonusText_, awakenInfoText_, awakenNotifText_;
  engine::Ref<engine::Button> ascendButton_, undeadAscendButton_;  // the latter says why it cannot rise
  engine::Ref<engine::SceneObject> selectedObject_, unselectedObject_, badge_;
  AscensionMaterialSlots materialSlots_;
};

/// The stats of an ascended hero, which rise one by one.
class StatAscensionPanel : public PanelBase, public CellsOf<ScrollViewCellStatAscension> {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  void setCharacter(std::shared_ptr<Character> hero) override;
  bool CanDisplayHero(const Character&) const override { return false; }  ///< who holds it decides that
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

/// The tab of the barracks: first the hero ascends, then its stats do.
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

/// The same, built when it first shows.
class AscendPrefabPanelBase : public TemplatePanelBase {
 public:
  bool CanDisplayHero(const Character&) const override;
};

}  // namespace corvane
