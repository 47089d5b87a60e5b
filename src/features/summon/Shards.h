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

/// Shards of one kind that the player has. Enough of them pay for a summon.
struct Shards {
  std::string currency;  ///< their key
  std::int64_t held = 0;
  std::int64_t cost = 0;  ///< more than anybody has when the offer doesn't take them

  bool Suffice() const { return held >= cost; }
  std::string OfferID() const { return "summon_" + currency; }
};

/// All that begin so and have a summon of their own. Others, such as what friends give each other, are currencies like
/// any. Those that only lack their offer can be reported.
std::vector<Shards> HeldShards(std::string_view prefix, bool reportsMissingOffers = false);

/// Shards in a list: how many there are, and the way to what they bring.
class ShardsContentCell : public ScrollViewContentCell {
 public:
  void Bind(engine::Binding& bind) override;
  void OnCreated() override;
  /// The type is what they bring where their definition is silent.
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

/// What the dialogs that list shards have in common: they wait for the offers, and tell what was chosen.
class ShardsDialogController : public ScreenDialogController, public IShardsDialog {
 public:
  void OnCreated() override;
  void BeginScreen() override;
  void SetSelectedCallback(OnSelected callback) override { onSelected_ = std::move(callback); }

 protected:
  virtual void ShowShards() = 0;
  /// For the cells. Who opened the dialog says what to do only after it has begun.
  OnSelected TellSelected();

 private:
  OnSelected onSelected_;
};

}  // namespace corvane
