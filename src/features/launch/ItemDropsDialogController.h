#pragma once

#include <string>
#include <vector>

#include "gamedata/DataRows.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/BasicDialogController.h"

namespace engine {
class Image;
}

namespace corvane {

class Character;
class StarWidget;

/// An item that a mission can drop.
class ItemDropsItemCell : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// Accepts all kinds of items. An unknown key leaves the cell empty.
  void SetItemByKey(const std::string& itemKey, int starLevel);

 private:
  engine::Ref<engine::Image> itemImage_, rewardFragmentIcon_;
  engine::Ref<StarWidget> starsWidget_;
  engine::Ref<engine::Text> itemNameDescText_, itemSetBonusText_;
  std::shared_ptr<Character> hero_;  // shown in detail by a long press
};

/// A group of drops with a title.
class ItemDropsScrollViewCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void Show(const ItemDropData::DropInfo& drops);

 private:
  engine::Ref<engine::Text> groupName_;
  engine::Ref<engine::SceneObject> itemDropCellParent_;
  engine::Prototype<ItemDropsItemCell> itemDropPrefab_;
  std::vector<engine::Ref<ItemDropsItemCell>> itemCells_;
};

/// "ItemDrops": everything that a mission can drop.
class ItemDropsDialogController : public BasicDialogController,
                                  public ItemsOf<ItemDropsScrollViewCell, ItemDropData::DropInfo> {
 public:
  void Bind(engine::Binding& bind) override;
  /// Takes a key of the table of item drops.
  void SetRowKey(const std::string& key);

 private:
  void Show(ItemDropsScrollViewCell& cell, const ItemDropData::DropInfo& drops) override { cell.Show(drops); }
  engine::Ref<ScrollViewContentController> groups_;
};

}  // namespace corvane
