#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "features/summon/SummonOffers.h"
#include "ui/lists/ScrollViewContentController.h"
#include "ui/screens/ScreenDialogController.h"

namespace engine {
class Image;
class Slider;
}  // namespace engine

namespace corvane {

/// The player's shards of one kind. Enough of them pay for a summon.
struct Shards {
  std::string currency;  ///< currency key
  std::int64_t held = 0;
  std::int64_t cost = 0;  ///< unreachable if the offer does not accept them

  bool Suffice() const { return held >= cost; }
  std::string OfferID() const { return "summon_" + currency; }
};

/// Returns currencies with this prefix that have their own summon. Others, such as gifts from friends, are ordinary
/// currencies. Can report shards whose offer is missing.
std::vector<Shards> HeldShards(std::string_view prefix, bool reportsMissingOffers = false);

/// A kind of shards in a list, with its amount and a button for the summon.
class ShardsContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// `type` is the result of a summon if the definition does not contain it.
  void SetData(const Shards& shards, QxItem_InventoryType type, IShardsDialog::OnSelected callback);

 protected:
  explicit ShardsContentCell(const char* imagePart) : imagePart_(imagePart) {}

 private:
  const char* imagePart_;
  engine::Ref<engine::Text> titleText_, quantityText_, shardHintText_;
  engine::Ref<engine::Image> image_;
  engine::Ref<engine::Slider> slider_;
  engine::Ref<engine::Button> selectButton_;
  IShardsDialog::OnSelected onSelected_;
  std::string summonOfferID_;
  QxItem_InventoryType inventoryType_{};
};

/// Base of dialogs with lists of shards. Waits for the offers and reports the player's choice.
class ShardsDialogController : public ScreenDialogController, public IShardsDialog {
 public:
  void OnCreated() override;
  void BeginScreen() override;
  void SetSelectedCallback(OnSelected callback) override { onSelected_ = std::move(callback); }

 protected:
  virtual void ShowShards() = 0;
  /// Returns a callback for the cells. The callback of the dialog itself can be set later.
  OnSelected TellSelected();

 private:
  OnSelected onSelected_;
};

}  // namespace corvane
