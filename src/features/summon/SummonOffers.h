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

/// A button for a summon offer. A setting defines the offer, so that the game can change it.
class SummonButtonOffer : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  std::string StoreOfferID() const;
  /// Shows the price on buttons for currencies. "..." means that the offer is not available.
  void ShowPrice();

  bool allowsMultiSummon = false;
  QxItem_InventoryType inventoryType = QxItem_InventoryType::Hero;
  engine::Button& Button() const;  ///< the button on its object
  void SetSelected(bool selected);

 private:
  engine::Ref<engine::SceneObject> selectedMark_;
  std::string offerID_;
  engine::Ref<engine::Text> summonPriceText_;
};

/// Interface of dialogs with the player's shards.
class IShardsDialog {
 public:
  virtual ~IShardsDialog() = default;
  using OnSelected = std::function<void(const std::string& offerID, QxItem_InventoryType type)>;
  virtual void SetSelectedCallback(OnSelected callback) = 0;
};

/// The list of offers on a summon screen.
class SummonScreen_ItemsPanel : public engine::Component {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;

  /// Called after each choice: whether several summons at once are possible, and whether to summon immediately.
  using OnSelect = std::function<void(bool allowMulti, bool summon)>;
  void SetOnSelectCallback(OnSelect callback) { onSelect_ = std::move(callback); }
  void SetSummonOfferId(const std::string& storeOfferID, QxItem_InventoryType type, bool allowMulti, bool summon);
  const std::string& GetSummonOfferId() const { return storeOfferID_; }
  QxItem_InventoryType GetSummonOfferInventoryType() const { return inventoryType_; }
  /// Selects the first offer.
  void SelectDefault();
  /// Disabled during a summon, since another choice would hide its results.
  void SetEnableSelection(bool enable);

 private:
  void Select(const SummonButtonOffer& offer);
  void ConfigureCurrencyOffers();
  void ShowShardButton();
  void OpenShards();

  std::vector<engine::Ref<SummonButtonOffer>> offers_;
  engine::Ref<engine::Button> shardButton_;
  std::string shardPrefix_;  // prefix of the currencies in the dialog
  std::string shardDialog_;
  OnSelect onSelect_;
  std::string storeOfferID_;
  QxItem_InventoryType inventoryType_ = QxItem_InventoryType::Unknown;
  bool isSelectionEnabled_ = true;
};

}  // namespace corvane
