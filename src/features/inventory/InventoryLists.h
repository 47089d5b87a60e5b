#pragma once

#include <set>
#include <vector>

#include "features/inventory/EquipmentFilters.h"
#include "features/inventory/InventoryNavigationPanel.h"
#include "features/inventory/JewelTypePanel.h"
#include "ui/lists/ScrollViewContentController.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace corvane {

class Character;
class Equipment;
class EquipmentVis;
class Jewel;
class JewelVis;

/// An item of the inventory, which can be marked for sale.
class InventoryCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void ShowSale(bool isForSale, bool isMarked, const std::string& price);

 private:
  engine::Ref<engine::Text> softCurrencyPriceText_;
  engine::Ref<engine::SceneObject> checkMarkImage_;
};

class EquipmentScrollViewCell : public InventoryCell {
 public:
  void Bind(engine::Binding& bind) override;
  engine::Ref<EquipmentVis> equipmentVis;
};

/// A jewel and its bonuses.
class InventoryJewelCell : public InventoryCell {
 public:
  void Bind(engine::Binding& bind) override;
  engine::Ref<JewelVis> jewelVis;
};

/// A list of items in the inventory, best first. Updated once per frame at most, and only while the list is visible.
class BaseInventoryScrollView : public engine::Component, public IFilterableStarLevelCollection {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void OnLateStep() override;

  /// Call when the items may have changed.
  void Refresh() { needsRefresh_ = true; }
  void EnableStarLevel(int starLevel) override;
  void DisableStarLevel(int starLevel) override;

  /// In sell mode, a tap calls `onTapped`. `isMarked` is called for each cell.
  struct Sale {
    std::function<bool(const QxGukey& item)> isMarked;
    std::function<void(const QxGukey& item)> onTapped;
  };
  void SetSellMode(Sale sale);

 protected:
  /// Like `Refresh`, but also scrolls to the top.
  void FilterChanged() { needsRefresh_ = filterChanged_ = true; }
  virtual void RefreshList(bool keepsPlace) = 0;
  bool HasStars(int stars) const { return starLevels_.empty() || starLevels_.contains(stars); }
  bool IsSelling() const { return sale_.isMarked != nullptr; }
  void ShowSale(InventoryCell& cell, const QxGukey& item, const std::string& price) const;
  /// Reports a tap in sell mode. Returns false outside sell mode.
  bool MarkedForSale(const QxGukey& item);

  engine::Ref<ScrollViewContentController> scrollView_;

 private:
  float HeightOfAll();
  void KeepRoomForNavigation();

  engine::Ref<InventoryNavigationPanel> navigationPanel_;  // above the list; can be null
  NavigationFollowsList navigation_;
  float roomForNavigation_ = 0;
  std::set<int> starLevels_;
  Sale sale_;
  bool needsRefresh_ = true;
  bool filterChanged_ = true;
};

/// Shows equipment and crowns.
class InventoryEquipmentScrollView : public BaseInventoryScrollView,
                                     public IFilterableEquipmentCollection,
                                     public ItemsOf<EquipmentScrollViewCell, std::shared_ptr<Equipment>> {
 public:
  void Bind(engine::Binding& bind) override;
  /// `none` shows all slots.
  void SetInventorySlotTypeFilter(QxEquipment_SlotType slotType);
  /// If the selected set is `none`, only items for this hero's family are shown.
  void SetFocusedHero(const Character& hero);
  void SetEnabledSetType(QxEquipment_SetType set) override;
  void EnableRarity(QxEquipment_Rarity rarity) override;
  void DisableRarity(QxEquipment_Rarity rarity) override;

 protected:
  void RefreshList(bool keepsPlace) override;
  const std::string& Archetype() const { return archetype_; }
  virtual bool isValidEquipmentForScrollView(const Equipment& piece) const;
  virtual std::string_view TextOfEmptyList() const { return "list_is_empty"; }
  virtual void Sort(std::vector<std::shared_ptr<Equipment>>& pieces) const;

 private:
  void Show(EquipmentScrollViewCell& cell, const std::shared_ptr<Equipment>& piece) override;
  void Selected(const std::shared_ptr<Equipment>& piece) override;
  bool IsOfSet(const Equipment& piece) const;

  engine::Ref<engine::Image> characterArtifactSortIcon_;
  engine::Ref<engine::Text> noItemsMessage_;
  std::string archetype_;  // of the hero in focus
  QxEquipment_SlotType slotType_{};
  QxEquipment_SetType setType_{};
  std::set<QxEquipment_Rarity> rarities_;
};

/// Artifacts for the family of the hero in focus come first.
class InventoryArtifactScrollView final : public InventoryEquipmentScrollView {
  bool isValidEquipmentForScrollView(const Equipment& piece) const override;
  std::string_view TextOfEmptyList() const override { return "artifact_no_items"; }
  void Sort(std::vector<std::shared_ptr<Equipment>>& pieces) const override;
};

class InventoryJewelScrollView final : public BaseInventoryScrollView,
                                       public IFilterableJewelCollection,
                                       public ItemsOf<InventoryJewelCell, std::shared_ptr<Jewel>> {
 public:
  void Bind(engine::Binding& bind) override;
  void EnableJewelShape(QxEquipment_JewelShape shape) override;
  void SetEnabledJewelShape(QxEquipment_JewelShape shape) override;
  void DisableJewelShape(QxEquipment_JewelShape shape) override;

 private:
  void RefreshList(bool keepsPlace) override;
  void Show(InventoryJewelCell& cell, const std::shared_ptr<Jewel>& jewel) override;
  void Selected(const std::shared_ptr<Jewel>& jewel) override;
  std::set<QxEquipment_JewelShape> shapes_;  // empty: all shapes
};

}  // namespace corvane
