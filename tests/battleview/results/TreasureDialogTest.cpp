/*
 * Fills a treasure dialog with currencies and equipment, then marks pieces for sale and confirms.
 * Marking can be undone until the dialog is confirmed, and the request that reaches the server
 * shows which marks counted.
 */
#include "account/ServerTest.h"
#include "battleview/results/TreasureDialogController.h"
#include "engine/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "protocol/item.h"
#include "protocol/reward.h"
#include "ui/Widgets.h"

namespace corvane {
namespace {

TEST_F(ServerTest, ATreasureShowsItsItemsAndSellsMarkedOnes) {
  RegisterWidgets();
  engine::Templates::Register<TreasureDialogController>("TreasureDialog");
  engine::SceneObject& object = engine::Templates::Build("TreasureDialog", nullptr);
  object.SetActive(true);
  auto& dialog = *object.Get<TreasureDialogController>();
  dialog.DismissAutomatically = false;  // the test opened it without the director

  QxReward_RewardDefinition rewards;
  // Each currency takes another path: 250 soft currency goes into its own text, 3 hard currency
  // gets a tile, and energy with an amount of 0 is left out. With the two pieces of equipment that
  // makes 1 + 2 = 3 tiles.
  for (const auto& [key, amount] : {std::pair("soft_currency", 250), {"hard_currency", 3}, {"energy", 0}}) {
    rewards.currencyAwarded.emplace_back().currencyKey = key;
    rewards.currencyAwarded.back().currencyAmount = amount;
  }
  for (const std::uint64_t id : {20, 21}) {
    QxItem_EquipmentItem& piece = rewards.equipmentRewards.emplace_back();
    piece.type = QxItem_InventoryType::Equipment;
    piece.uniqueID = Key(id);
    piece.equipmentKey = "power_weapon";
  }
  dialog.show(rewards, "A chest");
  EXPECT_EQ(object.Find("softCurrencyText")->Get<engine::Text>()->GetText(), "250");
  const auto& tiles = object.Find("itemRewardPanelsContainer")->Children();
  ASSERT_EQ(tiles.size(), 3u) << "the other currency and two pieces";
  // The currency tile comes first and cannot be sold, so the pieces 20 and 21 are at the indices 1
  // and 2.
  EXPECT_FALSE(tiles[0]->Find("sellButton")->ActiveSelf());
  EXPECT_FALSE(object.Find("characterRewardPanelsContainer")->ActiveSelf());

  // Both pieces are marked and the mark on piece 20 is taken back, so the request must name only
  // piece 21.
  for (engine::SceneObject* tile : {tiles[1], tiles[2]}) tile->Find("sellButton")->Get<engine::Button>()->onClick();
  tiles[1]->Find("undoSellButton")->Get<engine::Button>()->onClick();
  object.Find("okButton")->Get<engine::Button>()->onClick();
  const auto sold = Answer<QxItem_SellItemsRequest>(QxItem_SellItemsResponse());
  EXPECT_EQ(sold.itemIDs, std::vector{Key(21)});
}

}  // namespace
}  // namespace corvane
