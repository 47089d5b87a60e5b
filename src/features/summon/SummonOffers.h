#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Binding.h"
#include "protocol/item.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace corvane {

/// A button of the list of summon offers. Which offer it stands for is a tunable, so that the game can change it.
class SummonButtonOffer : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  std::string StoreOfferID() const;
  /// What it costs, on a button that is paid with a currency and not with a scroll; "..." when it is not sold.
  void ShowPrice();

  bool allowsMultiSummon = false;
  QxItem_InventoryType inventoryType = QxItem_InventoryType::Hero;
  engine::Button& Button() const;  ///< it hangs on
  void SetSelected(bool selected);

 private:
  engine::Ref<engine::SceneObject> selectedMark_;
  std::string offerID_;
  engine::Ref<engine::Text> summonPriceText_;
};

/// The dialogs that list the shards which the player holds add this to their bases.
class IShardsDialog {
 public:
  virtual ~IShardsDialog() = default;
  using OnSelected = std::function<void(const std::string& offerID, QxItem_InventoryType type)>;
  virtual void SetSelectedCallback(OnSelected callback) = 0;
};

/// The offers to choose from beside the stage of a summon screen, and the one that is chosen.
class SummonScreen_ItemsPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Hears of every choice: whether several can be summoned at once, and whether to begin without a further tap.
  using OnSelect = std::function<void(bool allowMulti, bool summon)>;
  void SetOnSelectCallback(OnSelect callback) { onSelect_ = std::move(callback); }
  void SetSummonOfferId(const std::string& storeOfferID, QxItem_InventoryType type, bool allowMulti, bool summon);
  const std::string& GetSummonOfferId() const { return storeOfferID_; }
  QxItem_InventoryType GetSummonOfferInventoryType() const { return inventoryType_; }
  /// The first of the list.
  void SelectDefault();
  void SetEnableSelection(bool enable);

 private:
  void Select(const SummonButtonOffer& offer);
  void ConfigureCurrencyOffers();
  void ShowShardButton();
  void OpenShards();

  std::vector<engine::Ref<SummonButtonOffer>> offers_;
  engine::Ref<engine::Button> shardButton_;
  std::string shardPrefix_;  // of the currencies that the dialog lists
  std::string shardDialog_;
  OnSelect onSelect_;
  std::string storeOfferID_;
  QxItem_InventoryType inventoryType_ = QxItem_InventoryType::Unknown;
};

}  // namespace corvane
