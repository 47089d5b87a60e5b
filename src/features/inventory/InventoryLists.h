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

/// An item in such a list, which can be marked for sale.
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

/// The jewel with what it gives.
class InventoryJewelCell : public InventoryCell {
 public:
  void Bind(engine::Binding& bind) override;
  engine::Ref<JewelVis> jewelVis;
};

/// The items that lie in the inventory, best first. They are looked up before a frame is drawn, once a change was told
/// and while the list shows.
class BaseInventoryScrollView : public engine::Component, public IFilterableStarLevelCollection {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  void OnStep() override;
  void OnLateStep() override;

  /// The items may have changed.
  void Refresh() { needsRefresh_ = true; }
  void EnableStarLevel(int starLevel) override;
  void DisableStarLevel(int starLevel) override;

  /// In sell mode a tap marks: whoever set it decides, and is asked again for every cell.
  struct Sale {
    std::function<bool(const QxGukey& item)> isMarked;
    std::function<void(const QxGukey& item)> onTapped;
  };
  void SetSellMode(Sale sale);

 protected:
  /// Other items are wanted: the list begins at its top.
  void FilterChanged() { needsRefresh_ = filterChanged_ = true; }
  virtual void RefreshList(bool keepsPlace) = 0;
  bool HasStars(int stars) const { return starLevels_.empty() || starLevels_.contains(stars); }
  bool IsSelling() const { return sale_.isMarked != nullptr; }
  void ShowSale(InventoryCell& cell, const QxGukey& item, const std::string& price) const;
  /// False outside sell mode.
  bool MarkedForSale(const QxGukey& item);

  engine::Ref<ScrollViewContentController> scrollView_;

 private:
  float HeightOfAll();
  void KeepRoomForNavigation();

  engine::Ref<InventoryNavigationPanel> navigationPanel_;  // over the list, if it has one
  NavigationFollowsList navigation_;
  float roomForNavigation_ = 0;
  std::set<int> starLevels_;
  Sale sale_;
  bool needsRefresh_ = true;
  bool filterChanged_ = true;
};

/// Ordinary equipment and crowns.
class InventoryEquipmentScrollView : public BaseInventoryScrollView,
                                     public IFilterableEquipmentCollection,
                                     public ItemsOf<EquipmentScrollViewCell, std::shared_ptr<Equipment>> {
 public:
  void Bind(engine::Binding& bind) override;
  /// Only pieces for that slot; `none` shows all.
  void SetInventorySlotTypeFilter(QxEquipment_SlotType slotType);
  /// The set `none` shows what only the hero in focus can wear.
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

/// Those for the family of the hero in focus come first.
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
  std::set<QxEquipment_JewelShape> shapes_;  // all while there are none
};

}  // namespace corvane
